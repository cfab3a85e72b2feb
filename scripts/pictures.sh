#!/usr/bin/env bash
# Makes the pictures that come with the program anew: one for each game's card, one for each costume, and those of the project's page.
#   scripts/pictures.sh survival,hub    makes only these posters, and the page's pictures
set -euo pipefail
cd "$(dirname "$0")/.."
. scripts/prepare.sh

install_packages
build build -- zuvo

say "Posters"
build/bin/zuvo -zuvo-card-art "$PWD/resources/Zuvo/GameArt" -zuvo-card-art-ship ${1:+-zuvo-card-art-only "$1"}
say "The project's page"
build/bin/zuvo -zuvo-page-art "$PWD/pictures"
[ -z "${1:-}" ] || exit 0
say "Costumes"
build/bin/zuvo -zuvo-skin-art "$PWD/resources/Zuvo/Skins"
rm -r resources/Zuvo/Skins/review
