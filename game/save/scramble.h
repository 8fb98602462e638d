#pragma once

#include <string>

// Saved and downloaded files are scrambled, so that nobody changes them in passing. This is no protection from anyone
// who wants to. The position counts the characters that are scrambled.

std::string Scramble(std::string_view bytes);
std::string Unscramble(std::string_view bytes);

// The names of a save's files. Letters, digits and _ become each other, and small letters small ones, so every disk takes
// them.
std::string FileNameForKey(std::string key);
std::string KeyForFileName(std::string name);
// As the files of older games are called, and still those in an archive: it may be on its way to such a game.
std::string ArchivedNameForKey(std::string key);
std::string KeyForArchivedName(std::string name);

// Texts on servers.
char ScrambleTextChar(char character, std::size_t position);
char DecodeDownloaded(char character, std::size_t position);
