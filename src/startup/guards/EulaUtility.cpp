#include "startup/guards/EulaUtility.h"

#include "backend/data/Shared.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "services/consent/ConsentPopupHelper.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr std::string_view acceptedEulaKey = "LatestAcceptedEula";

} // namespace

std::optional<int> EulaUtility::TryGetLatestEulaVersion() {
    if (const int version = Shared::sharedData().Settings.CurrentEulaVersion; version != 0)
        return version;
    Log::Error("Current EULA version is 0 which is not a permitted value as it is the default.");
    return std::nullopt;
}

bool EulaUtility::HasAcceptedTheLatestEula() {
    return TryGetLatestEulaVersion() == Settings::Int(acceptedEulaKey);
}

void EulaUtility::SetLatestEulaAsAccepted() {
    Settings::Set(acceptedEulaKey, TryGetLatestEulaVersion().value_or(0));
    Settings::Save();
}

Routine EulaUtility::AcceptLatestEula() {
    // As the listener's owner, it ends the listening when this routine ends, in whichever way.
    struct Answer : Linked {
        bool isGiven = false;
    } answer;
    ConsentPopupHelper::OnPrivacyPolicyAccepted.Add(&answer, [&answer] { answer.isGiven = true; });
    const Ref<PopupController> popup = PopupManager::Instance()->OpenPopup("ConsentUpdatedTermsPopup");
    // A guest of somebody else's server is past the first cup at once.
    if (!Settings::Has(acceptedEulaKey))
        popup->SetHeader(Texts::Of("CONSENT_TITLE"));
    co_await Until([&answer] { return answer.isGiven; });
}
