#pragma once

namespace Texts {
constexpr auto pictureKept = "share_picture_kept", textCopied = "share_text_copied", shareFailed = "share_failed";
}
