#include "game/combat/monsters/monster_row.h"

#include <fmt/format.h>

#include <algorithm>

bool MonsterRow::ParseField(const FieldDescriptor& field) {
    if (!field.isRowEnd) return false;
    if (baseId == 0) baseId = id;
    for (auto* thousandths : {&aiParameters, &cooldowns, &attackFactors, &attackSpeeds})
        for (float& each : *thousandths) each *= 0.001f;
    aiParameters.resize(std::max<std::size_t>(aiParameters.size(), 5));
    beamFactor *= 0.001f;
    if (timelineIds.empty()) return false;
    for (const int code : skillCodes)
        for (const char digit : std::to_string(code))
            if (const std::size_t number = digit - '0'; code > 0 && (number < 1 || number > timelineIds.size()))
                ThrowBadData(fmt::format("the skill code {} names a timeline that is not there", code));
    return false;
}
