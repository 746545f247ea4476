#pragma once

#include "engine/scene/Component.h"
#include "social/clans/PartRequest.h"

class AnimatedButton;
class Image;
class Material;
class NameColorer;
class Text;

/// One member's part request in the clan's chat, to which the others give copies. Taps are gathered for two seconds and
/// sent together.
class PartRequestChatItem : public Component {
public:
    static void Describe(Description<PartRequestChatItem>& d);

    /// False for a part that this version of the game doesn't know.
    bool Initialize(const PartRequest& request);
    int Id() const { return partRequest.Id; }
    int Progress() const { return partRequest.Progress; }
    int UserId() const { return partRequest.UserId; }

    void OnEnable() override;
    void OnDisable() override;
    void Refresh();
    void DonatePressed();
    bool CanDonate() const;
    /// How many copies of the player's are in it.
    int GetAmountDonated() const;

private:
    int SpareCopies() const;
    void ShowCoins();
    Routine SendLater();
    void Send();
    void OnAnswer(int copies, bool isAccepted);
    void CountCoins(int copies);

    Ref<Text> requesterName, partName, rarityName, ownedText, requesterRole, progressText, ageText, buttonCaption;
    Ref<Image> partIcon, rarityBackground, progressBar, buttonImage;
    Ref<AnimatedButton> donateButton;
    Ref<Material> lockMaterial;
    Ref<NameColorer> nameColorer;
    /// Where the coins fly from.
    Ref<Component> rewardIcon;

    PartRequest partRequest;
    int donateLimit = 0;
    int ownPartCount = 0;
    bool isOwnPartMaxLevel = false;
    /// Taps that have not been answered yet, and those of them that have been sent.
    int queuedDonations = 0;
    int inFlight = 0;
    RoutineHandle batching;
};
