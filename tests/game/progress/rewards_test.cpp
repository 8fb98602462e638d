#include "game/progress/rewards.h"
#include "tests/test_world.h"

// Older tables, which players may have downloaded, number the items of rewards: 5 was the wick, which ItemIds calls 6.
TEST(Rewards, HaveNamesOrOldNumbers) {
    const struct {
        const char* text;
        RewardEntry reward;
        std::string_view log = "";
    } cases[] = {
        {R"({ "id": "Wick", "kind": "Item", "count": 2 })", {{}, RewardKind::Item, ItemIds::Wick, 2}},
        {R"({ "kind": 2, "id": 5, "count": 2, "weight": 9 })", {{9}, RewardKind::Item, ItemIds::Wick, 2}},
        {R"("9|2|5|2")", {{9}, RewardKind::Item, ItemIds::Wick, 2}},
        {R"({ "kind": 2, "id": 117, "count": 6 })", {{}, RewardKind::Item, ItemIds::AnyMaterial, 6}},
        {R"({ "kind": "Item", "id": "Coins", "count": 70 })", {{}, RewardKind::Coins, 0, 70}},
        {R"({ "kind": 3, "id": 1, "count": 70 })", {{}, RewardKind::Coins, 0, 70}},
        {R"({ "kind": "Chest", "id": 2, "count": 1 })", {{}, RewardKind::Chest, 2, 1}},
        {R"({ "kind": 2, "id": 99, "count": 1 })", {{}, RewardKind::Item, ItemIds::None, 1}},
        // Whatever is misspelt gives nothing.
        {R"({ "kind": "Item", "id": "Wikc", "count": 2 })", {}, "gift: 0.id: expected a Item: None, Ticket, "},
        {R"({ "kind": "Chest", "id": "Wick", "count": 2 })", {}, "gift: 0.id: expected a whole number\n"},
        {R"({ "kind": "Itme", "id": 5, "count": 2 })",
         {{}, RewardKind::None, 0, 2},
         "gift: 0.kind: expected a RewardKind: None, "},
    };
    for (const auto& each : cases) {
        TestWorld world;
        world.Run(0.02s);
        Rewards read;
        Read(ParseJson(fmt::format("[{}]", each.text)), read, {"gift"});
        const auto facts = [](const RewardEntry& reward) {
            return std::tuple(reward.weight, reward.kind, reward.id, reward.count);
        };
        EXPECT_EQ(facts(read.at(0)), facts(each.reward)) << each.text;
        const std::string log = world.Log();
        EXPECT_TRUE(log.starts_with(each.log) && log.empty() == each.log.empty()) << each.text << ": " << log;
    }
}
