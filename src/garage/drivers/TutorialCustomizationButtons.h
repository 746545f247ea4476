#pragma once

#include "engine/scene/Component.h"
#include "presentation/characters/CharacterCustomizationDef.h"

#include <vector>

class CharacterDef;
class Image;
class Text;

/// One button of the first race's creator. It steps through the items of one slot that everybody owns.
class TutorialCustomizationButtonBase : public Component {
public:
    using Item = Ref<CharacterCustomizationDef>;

    static void Describe(Description<TutorialCustomizationButtonBase>& d);

    void OnEnable() override;

    /// The selection stays if the look wears none of its items.
    void SetToDef(const CharacterDef& look);
    void SetNextDef() { Select((selectedIndex + 1) % defs.size()); }
    void SetRandom();
    const Item& GetSelectedDef() const { return defs.at(selectedIndex); }

    Ref<Image> icon;
    Ref<Text> indexText;

protected:
    virtual std::vector<Item> GetCharacterCustomizationDefs() const = 0;

private:
    void Select(std::size_t index);

    std::vector<Item> defs;
    std::size_t selectedIndex = 0;
};

class TutorialCharacterPieceButton : public TutorialCustomizationButtonBase {
public:
    static void Describe(Description<TutorialCharacterPieceButton>& d);

    CharacterPieceType type = CharacterPieceType::CHAR;

protected:
    std::vector<Item> GetCharacterCustomizationDefs() const override;
};

class TutorialAccessoryPieceButton : public TutorialCustomizationButtonBase {
public:
    static void Describe(Description<TutorialAccessoryPieceButton>& d);

    AccessoryType type = AccessoryType::HEADWEAR;

protected:
    std::vector<Item> GetCharacterCustomizationDefs() const override;
};

class TutorialHairColorButton : public TutorialCustomizationButtonBase {
public:
    static void Describe(Description<TutorialHairColorButton>& d);

protected:
    std::vector<Item> GetCharacterCustomizationDefs() const override;
};

class TutorialSkinButton : public TutorialCustomizationButtonBase {
public:
    static void Describe(Description<TutorialSkinButton>& d);

protected:
    std::vector<Item> GetCharacterCustomizationDefs() const override;
};
