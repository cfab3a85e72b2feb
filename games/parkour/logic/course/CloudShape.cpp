/*
 * Makes a ball by refining a twenty-faced solid. Each split cuts every triangle into four at the
 * middles of its edges and pushes the new corners out to the unit sphere, so 12 corners become 42
 * and then 162. Triangles refer to corners by index, and corners are only ever appended, so
 * indices from earlier splits stay good.
 */
#include "games/parkour/logic/course/CloudShape.h"

#include <array>
#include <map>

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

constexpr float Radius = 0.5f;
constexpr float Phi = 1.618034f;

using Face = std::array<uint32_t, 3>;

// A ball of twenty faces
constexpr std::array<std::array<float, 3>, 12> Points{{{-1, Phi, 0}, {1, Phi, 0}, {-1, -Phi, 0}, {1, -Phi, 0},
                                                       {0, -1, Phi}, {0, 1, Phi}, {0, -1, -Phi}, {0, 1, -Phi},
                                                       {Phi, 0, -1}, {Phi, 0, 1}, {-Phi, 0, -1}, {-Phi, 0, 1}}};
constexpr Face Faces[] = {{0, 11, 5}, {0, 5, 1}, {0, 1, 7}, {0, 7, 10}, {0, 10, 11}, {1, 5, 9}, {5, 11, 4},
                          {11, 10, 2}, {10, 7, 6}, {7, 1, 8}, {3, 9, 4}, {3, 4, 2}, {3, 2, 6}, {3, 6, 8},
                          {3, 8, 9}, {4, 9, 5}, {2, 4, 11}, {6, 2, 10}, {8, 6, 7}, {9, 8, 1}};

}

CloudShape CloudShape::Build(int splits)
{
    CloudShape shape;
    for (const auto& [x, y, z] : Points)
        shape.Corners.push_back(glm::normalize(Vec3(x, y, z)));

    std::vector<Face> faces(std::begin(Faces), std::end(Faces));
    for (int split = 0; split < splits; ++split)
    {
        // Neighbouring triangles share an edge, and so its middle corner. The map is new for each
        // split, as the edges are.
        std::map<std::pair<uint32_t, uint32_t>, uint32_t> halves;
        const auto half = [&](uint32_t a, uint32_t b)
        {
            // The lower index comes first, so both triangles of an edge find one entry. The size
            // before the push is the new corner's index.
            const auto [found, isNew] = halves.try_emplace(std::minmax(a, b), static_cast<uint32_t>(shape.Corners.size()));
            if (isNew)
                shape.Corners.push_back(glm::normalize(shape.Corners[a] + shape.Corners[b]));
            return found->second;
        };
        std::vector<Face> finer;
        for (const auto& [a, b, c] : faces)
        {
            const uint32_t ab = half(a, b), bc = half(b, c), ca = half(c, a);
            // Three triangles at the corners and one in the middle, all wound like the old one.
            finer.insert(finer.end(), {{a, ab, ca}, {b, bc, ab}, {c, ca, bc}, {ab, bc, ca}});
        }
        faces = std::move(finer);
    }

    for (Vec3& corner : shape.Corners)
        corner *= Radius;
    for (const Face& face : faces)
        shape.Triangles.insert(shape.Triangles.end(), face.begin(), face.end());
    return shape;
}

}
