#include "engine/picture/outline.h"

#include <algorithm>
#include <cmath>

// The squared distance from each pixel of a line to the nearest one, where `start` is what that one has already: the
// lowest of many parabolas (Felzenszwalb and Huttenlocher).
static void NearestInLine(float* start, int count, int stride) {
    static thread_local std::vector<float> nearest, borders;
    static thread_local std::vector<int> lowest;
    nearest.resize(count), borders.resize(count + 1), lowest.resize(count);
    int last = 0;
    lowest[0] = 0;
    borders[0] = -1e20f;
    for (int i = 1; i < count; ++i) {
        float border;
        const auto meet = [&](int other) {
            return (start[i * stride] - start[other * stride]) / (2.0f * (i - other)) + (i + other) / 2.0f;
        };
        while ((border = meet(lowest[last])) <= borders[last]) --last;
        lowest[++last] = i;
        borders[last] = border;
    }
    borders[last + 1] = 1e20f;
    for (int i = 0, at = 0; i < count; ++i) {
        while (borders[at + 1] < i) ++at;
        nearest[i] = start[lowest[at] * stride] + float(i - lowest[at]) * (i - lowest[at]);
    }
    for (int i = 0; i < count; ++i) start[i * stride] = nearest[i];
}

static void Spread(std::vector<float>& squares, glm::ivec2 size) {
    for (int x = 0; x < size.x; ++x) NearestInLine(&squares[x], size.y, size.x);
    for (int y = 0; y < size.y; ++y) NearestInLine(&squares[y * size.x], size.x, 1);
}

DistanceField MakeDistanceField(const std::vector<std::uint8_t>& coverage, glm::ivec2 size, int finer) {
    constexpr float far = 1e10f;
    std::vector<float> outside(coverage.size()), inside(coverage.size());
    for (std::size_t i = 0; i < coverage.size(); ++i) {
        const float covered = coverage[i] / 255.0f;  // a half-covered pixel lies on the outline
        outside[i] = covered <= 0 ? far : std::pow(std::max(0.0f, 0.5f - covered), 2.0f);
        inside[i] = covered >= 1 ? far : std::pow(std::max(0.0f, covered - 0.5f), 2.0f);
    }
    Spread(outside, size);
    Spread(inside, size);

    DistanceField field{size / finer};
    for (int y = 0; y < field.size.y; ++y)
        for (int x = 0; x < field.size.x; ++x) {
            float sum = 0;
            for (int i = 0; i < finer * finer; ++i) {
                const int at = (y * finer + i / finer) * size.x + x * finer + i % finer;
                sum += std::sqrt(inside[at]) - std::sqrt(outside[at]);
            }
            const float distance = sum / (finer * finer * finer);
            field.distances.push_back(std::clamp(128 + distance * 127 / DistanceField::reach, 0.0f, 255.0f));
        }
    return field;
}
