#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "social/clans/ClanRequests.h"

class CheckBadWords;
class ClanEmblem;
class SelectionSettingController;
class Text;
class TextInput;

/// The form in which a clan's settings are chosen. Its template is Clans/Form.
class ClanSettingsForm : public Component {
public:
    static void Describe(Description<ClanSettingsForm>& d);

    void Begin(const ClanCreateRequest& initial, bool mayChangeName);
    /// For the close of a popup that takes the form's place: opens the form again, with all that was chosen.
    Function<void(bool)> ComeBack();
    const ClanCreateRequest& Values() const { return values; }
    /// False, and the player is told why, for a name or description that can't stay.
    bool CheckTexts();

    void OnNameChanged(std::string text);
    void OnDescriptionChanged(std::string text);
    void OnTypeChanged(int selection) { values.Type = ClanType(selection); }
    void OnTrophiesChanged(int selection);
    void OnLocationChanged(int selection);
    void OnColorChanged(int selection) { SetEmblemPiece(0, selection); }
    void OnPatternChanged(int selection) { SetEmblemPiece(1, selection); }
    void OnIconChanged(int selection) { SetEmblemPiece(2, selection); }

private:
    void SetEmblemPiece(int piece, int index);
    std::string Censored(const std::string& text) const;

    Ref<SelectionSettingController> requiredTrophiesSettingController, clanTypeSettingController,
        clanEmblemColorSettingController, clanEmblemPatternSettingController, clanEmblemIconSettingController,
        clanLocationSettingController;
    Ref<TextInput> clanNameInput, clanDescriptionInput;
    Ref<ClanEmblem> clanEmblem;
    Ref<CheckBadWords> checkBadWords;
    ClanCreateRequest values;
    bool isComingBack = false;
};

/// Founds a clan, for gems.
class CreateClanPopup : public Component {
public:
    static inline Event<std::string> OnClanCreated;

    static void Describe(Description<CreateClanPopup>& d);

    void OnEnable() override;
    void OnCreatePressed();

protected:
    virtual void TellCreated(const std::string& clan) const { OnClanCreated.Raise(clan); }

private:
    Ref<ClanSettingsForm> form;
    Ref<Text> priceText;
};

/// The same on a screen of its own.
class ClanCreateMenuController : public CreateClanPopup {
public:
    static inline Event<std::string> OnClanCreated;

    static void Describe(Description<ClanCreateMenuController>& d);

protected:
    void TellCreated(const std::string& clan) const override { OnClanCreated.Raise(clan); }
};

/// Changes the player's clan. Only its leader may give it another name.
class EditClanPopup : public Component {
public:
    static void Describe(Description<EditClanPopup>& d);

    void OnEnable() override;
    void OnSavePressed();

private:
    Ref<ClanSettingsForm> form;
};
