#pragma once

namespace Texts {
constexpr auto mayRecognise = "recognise_title", yes = "recognise_yes", no = "recognise_no";
}
