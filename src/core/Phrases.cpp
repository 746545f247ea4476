/*
 * Folds a list of texts into one with a translated two-place pattern, so that languages can differ
 * in how they join them.
 */
#include "core/Phrases.h"

#include "engine/documents/Texts.h"

namespace {

/// The pattern has places for all that came before and for the next.
std::string Joined(const std::vector<std::string>& pieces, std::string_view patternKey) {
    std::string text;
    // A, B and C become A with B, then that result with C. A single piece stays as it is, no
    // pieces give an empty text, and empty pieces at the start leave no separator.
    for (const std::string& piece : pieces)
        text = text.empty() ? piece : Texts::Format(Texts::Of(patternKey), text, piece);
    return text;
}

} // namespace

std::string Phrases::Paragraph(const std::vector<std::string>& sentences) {
    return Joined(sentences, "TWO_SENTENCES");
}

std::string Phrases::List(const std::vector<std::string>& names) {
    return Joined(names, "TWO_OF_A_LIST");
}

std::string Phrases::Labelled(const std::string& label, const std::string& value) {
    return Texts::Format(Texts::Of("LABEL_AND_VALUE"), label, value);
}
