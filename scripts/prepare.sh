# Shared by ./play, ./test and ./apk: says what it does, installs what is missing, builds. Source it from the repository's root.

say() { printf '\033[1;33m▸\033[0m %s\n' "$*"; }
fail() { printf '\033[1;31m✗\033[0m %s\n' "$*" >&2; exit 1; }

# --help prints the lines at the top of the script that is run, as it was called before it went to the root.
if [ "${1:-}" = --help ]; then
  (cd "$OLDPWD" && sed -n '2,/^[^#]/s/^# \?//p' "$0")
  exit
fi

PACKAGES="g++ clang-19 cmake ninja-build mold ccache pkg-config
 libsdl2-dev libgles-dev libegl-dev libgl1-mesa-dri libglm-dev libfmt-dev libboost1.81-dev libboost-json1.81-dev
 libfreetype-dev libharfbuzz-dev libfribidi-dev libunibreak-dev libcairo2-dev libbullet-dev librecast-dev
 libenet-dev libpng-dev libjpeg62-turbo-dev zlib1g-dev libsqlite3-dev libargon2-dev libssl-dev libgtest-dev
 libbenchmark-dev fonts-noto-core fonts-dejavu-core"

as_root() {
  if [ "$(id -u)" = 0 ]; then "$@"; else
    command -v sudo >/dev/null || fail "Installing packages needs root, and there is no sudo here. Install them yourself: $*"
    sudo "$@"
  fi
}

install_packages() {
  local missing="" package
  for package in $PACKAGES "$@"; do
    [ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing="$missing $package"
  done
  [ -z "$missing" ] && return
  command -v apt-get >/dev/null || fail "These packages are missing, and there is no apt-get to install them:$missing"
  say "Installing packages:$missing"
  as_root apt-get update -qq
  # shellcheck disable=SC2086
  as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends $missing >/dev/null ||
    fail "The packages could not be installed."
}

# Where other machines on the network reach this one, a line each, the likeliest first.
own_addresses() {
  { ip -4 route get 192.0.2.1 2>/dev/null | grep -o 'src [^ ]*' || true; hostname -I; } | tr ' ' '\n' |
    awk -v port="${ZUVO_PORT:-8080}" '/\./ && !seen[$0]++ { print "http://" $0 ":" port }'
}

# The app's own typeface. Without npm, or without a network, the program falls back to Noto Sans Arabic.
fetch_fonts() {
  local fonts=resources/Zuvo/Fonts work
  [ -f $fonts/Vazirmatn-Regular.ttf ] && [ -f $fonts/Vazirmatn-ExtraBold.ttf ] && return
  command -v npm >/dev/null || { say "No npm here: using Noto Sans Arabic instead of Vazirmatn."; return; }
  say "Fetching the typeface Vazirmatn"
  work=$(mktemp -d)
  if (cd "$work" && npm pack --silent vazirmatn@33.0.3 >/dev/null && tar xzf vazirmatn-*.tgz) 2>/dev/null; then
    mkdir -p $fonts
    cp "$work"/package/fonts/ttf/Vazirmatn-{Regular,ExtraBold}.ttf $fonts/
  else
    say "It could not be fetched: using Noto Sans Arabic."
  fi
  rm -rf "$work"
}

# configure FOLDER [cmake options...]
configure() {
  say "Building in $1/"
  mkdir -p "$1"
  cmake -S . -B "$1" -G Ninja "${@:2}" >"$1.log" 2>&1 || { cat "$1.log"; fail "CMake could not set the build up."; }
  rm -f "$1.log"
}

# compile FOLDER [targets...]
compile() { ninja -C "$@" || fail "The build failed; the first error above says where."; }

# build FOLDER [cmake options...] -- [targets...]
build() {
  local folder=$1 options=()
  shift
  while [ $# -gt 0 ] && [ "$1" != -- ]; do options+=("$1"); shift; done
  [ "${1:-}" = -- ] && shift
  configure "$folder" "${options[@]}"
  compile "$folder" "$@"
}
