#include "game/framework/retry_counter.h"

#include <gtest/gtest.h>

TEST(RetryCounter, TakesTheNextStepWhenAsked) {
    std::string steps;
    RetryCounter::Ptr kept;
    RetryCounter::Run(3, [&](const RetryCounter::Ptr& counter) {
        steps += std::to_string(counter->get_Attempt()) + (counter->get_Exhausted() ? "!" : " ");
        kept = counter;
    });
    EXPECT_EQ(steps, "0 ");
    for (int i = 0; i < 3; ++i) kept->TryNext();
    EXPECT_EQ(steps, "0 1 2!");

    RetryCounter direct(2, [&](int attempt, bool isLast) { steps = fmt::format("{} {}", attempt, isLast); });
    EXPECT_EQ(steps, "0 false");
    direct.TryNext();
    EXPECT_EQ(steps, "1 true");
}
