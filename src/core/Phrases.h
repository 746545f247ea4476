#pragma once

#include <string>
#include <vector>

/// Puts texts together as the player's language does: its stops and blanks lie in the tables of texts.
namespace Phrases {

/// Of whole sentences.
std::string Paragraph(const std::vector<std::string>& sentences);
std::string List(const std::vector<std::string>& names);
std::string Labelled(const std::string& label, const std::string& value);

} // namespace Phrases
