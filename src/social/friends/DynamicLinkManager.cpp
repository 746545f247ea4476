#include "social/friends/DynamicLinkManager.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/device/Device.h"
#include "engine/documents/Texts.h"
#include "net/servers/Hosts.h"
#include "services/platform/LinkService.h"
#include "services/platform/Services.h"
#include "ui/tooltips/ToolTipManager.h"

bool DynamicLinkManager::CanShare() {
    return !Hosts::webHost.empty();
}

void DynamicLinkManager::GetLink(std::function<void(std::string)> callback) {
    Backend::Instance()->GetScrambledId([callback = std::move(callback)](const HttpRequest& reply) {
        if (reply.IsResendPending)
            return;
        const Json* answer = reply.IsSuccess() ? reply.ResponseJsonObject() : nullptr;
        callback(answer ? answer->Get<std::string>("Link") : "");
    });
}

void DynamicLinkManager::ShareDynamicLink() {
    if (std::exchange(creatingLink, true))
        return Log::Error("Already creating link");
    GetLink([](const std::string& scrambledId) {
        if (!scrambledId.empty())
            return CreateLink(scrambledId);
        Log::Error("Empty dynamic link from backend");
        creatingLink = false;
    });
}

void DynamicLinkManager::CreateLink(const std::string& scrambledId) {
    const std::string target = fmt::format("https://{}?f={}", Hosts::webHost, scrambledId);
    Log::Info("Long link: " + target);
    Services::links->Shorten(target, [target](const LinkService::Answer& answer) {
        creatingLink = false;
        if (!answer.error.empty())
            Log::Error("The link could not be made short: " + answer.error);
        else
            Log::Info("Generated short link " + answer.link);
        OnLinkGenerated(answer.error.empty() ? answer.link : target);
    });
}

void DynamicLinkManager::OnLinkGenerated(const std::string& link) {
    Device::Copy(fmt::format("{} {}\n{}", Texts::Of("FRIENDS_LIST_REQUEST_FROM"), User::Me()->Username, link));
    if (const Ref<ToolTipManager>& toolTips = ToolTipManager::Instance())
        toolTips->OpenToolTip(Texts::Of("TOOLTIP_COPIED_CLIPBOARD"));
}
