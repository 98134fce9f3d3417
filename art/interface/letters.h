#pragma once
#include "engine/canvas/picture_face.h"

namespace art {

// The file that the game's PictureFace reads.
std::string letter_file(std::string_view notice, const std::vector<engine::LetterPicture>& letters,
                        const std::vector<engine::EmojiPicture>& emoji);

}  // namespace art
