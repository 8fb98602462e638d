#pragma once

namespace Texts {
constexpr auto callBackTitle = "gather_skip_title", callBackQuestion = "gather_skip_question";  // {}: gems
constexpr auto callBackFree = "gather_skip_free";
}
