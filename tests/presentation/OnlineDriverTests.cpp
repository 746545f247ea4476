/*
 * Takes two devices through one league race and checks that both show the same drivers, karts and
 * emotes. The look is chosen before the race is entered, then each device describes its own grid
 * and the descriptions are compared. After that an emote goes over the network, and another is
 * shown on the podium once both have finished.
 */
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/animation/Animator.h"
#include "engine/documents/Settings.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"
#include "kart/data/KartDef.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "presentation/characters/CharacterDef.h"
#include "presentation/cosmetics/KartTrail.h"
#include "presentation/decals/DecalManager.h"
#include "presentation/emotes/EmoteController.h"
#include "presentation/emotes/EmoteDef.h"
#include "presentation/emotes/EmoteManager.h"
#include "presentation/emotes/VanityActionManager.h"
#include "race/core/LevelManager.h"
#include "race/ui/UIController.h"
#include "support/OnlineRaceTest.h"
#include "support/TestRace.h"

namespace {

using OnlineDrivers = OnlineRaceTest;

/// For each member by id: what the driver wears, how large its baked mesh is, and what shows on the kart.
constexpr auto driversOnGrid = [] {
    // Runs on either device and captures nothing, so it depends only on what the device it runs on
    // knows. The keys are member ids, which makes the two results comparable whatever the order of
    // the members.
    Json drivers = Json::Object();
    for (const std::shared_ptr<Player>& member : GameHelper::Instance()->GetCurrentRoomPlayers()) {
        const Ref<CharacterDef> driver = PlayerDataHelper::LoadCharacter(member->User->UserData.Find("CHARACTER"));
        Json look = PlayerDataHelper::GetCharacterJson(driver);
        // Writing draws a colour for a driver without one.
        if (!driver->characterHairColor)
            look.Remove("HAIRCOLOR");
        // The number of vertices in the baked mesh stands for the shape that is really shown,
        // beyond the ids in the player's data.
        const Mesh& mesh = *member->Kart()->Find("CombinedInstance")->Get<SkinnedRenderer>()->mesh;
        look.Set("vertices", static_cast<int>(mesh.positions.size()));
        const KartDef& kart = *member->Kart()->InChildren<KartDef>();
        look.Set("paint", kart.kartModel->shared[0]->Get<Ref<Texture>>("_MainTex")->path);
        // A trail or a decal is entered only if the kart has one, so one that is missing on one
        // device shows up as a missing key.
        if (const Ref<KartTrail> trail = kart.InChildren<KartTrail>())
            look.Set("trail", trail->object->name);
        if (const Ref<MeshRenderer> decal = kart.decalRoot->InChildren<MeshRenderer>())
            look.Set("decal", decal->shared.at(0)->name);
        drivers.Set(std::to_string(member->ID), look);
    }
    return drivers;
};

// Lives outside the test because one call to other.Run fills it and a later one reads it.
std::string emotesSeen;

TEST_F(OnlineDrivers, LookAndEmoteTheSameOnBothDevices) {
    GoOnline(Players::Two);
    User::Me()->ChangeUserData("CHARACTER", Json::ParseOrThrow(R"({"HAT": "HatWizard", "BODY": "SuitOfNextYear",
        "EXTRA": "ExtraWings", "SKIN": "SkinLime", "HAIRCOLOR": "HairPink"})"));
    Settings::Set("KART_KART", "KART_KART_SKIN_1");
    Settings::Set("KART_KARTTRAIL", "TRAIL_SPARKS");
    DecalManager::Instance()->ChangeDecal("KART_KART", "DECAL_STAR");
    EnterLeagueRace();
    const std::uint32_t ownID = GameHelper::Instance()->GetPlayer()->ID;
    // The comparison as indented text makes a difference easy to read in the report. Two devices
    // could also agree on a wrong look, so the next checks name the hat, trail and decal that were
    // chosen.
    const Json seenByOther = other.Run(driversOnGrid);
    EXPECT_EQ(seenByOther.Text(Json::Layout::Indented), driversOnGrid().Text(Json::Layout::Indented));
    EXPECT_EQ(seenByOther[std::to_string(ownID)]["HAT"], Json("HatWizard"));
    EXPECT_EQ(seenByOther[std::to_string(ownID)]["trail"], Json("Sparks"));
    EXPECT_EQ(seenByOther[std::to_string(ownID)]["decal"], Json("Star"));

    // The listener has to be in place before the emotes are sent, or the first would go unnoticed.
    other.Run([] {
        VanityActionManager::OnVanityActionReceived.Add(
            VanityActionManager::Instance()->object,
            [](auto emote, auto id) { emotesSeen += fmt::format("{} by {};", emote->Id, id); });
    });
    // Static, so that the listener can use it without a capture and it still exists if the
    // listener is called after the test.
    static std::vector<std::string> sent;
    GameHelper::OnDataSent.Add(GameHelper::Instance(),
                               [](const Message& message) { sent.emplace_back(AsText(message.Data)); });
    // A message with an index of 99 goes out ahead of the real emote. The other device must pass
    // over it, so the text it collects holds "Love" once and nothing else.
    GameHelper::Instance()->Send(Message::Relay(ToBytes(R"(vanity{"Type":0,"Index":99,"PlayerId":1})")));
    VanityActionManager::Instance()->DoVanityAction(VanityActionManager::Instance()->GetEmoteDef("Love"));
    Step(10);
    // Other messages are sent as well, so the list need only contain this one. The emote travels
    // as its index, 7, and the receiver turns that back into its id.
    EXPECT_THAT(sent, testing::Contains(fmt::format(R"(vanity{{"Type":0,"Index":7,"PlayerId":{}}})", ownID)));
    EXPECT_EQ(other.Run([] { return emotesSeen; }).AsText(), fmt::format("Love by {};", ownID));

    // Both devices must have finished before either goes on, and both must have reached the
    // results before the podium is looked at.
    AwaitOnEachDevice([] { return TestRace::State() == RaceState::FINISHED; }, 90);
    OnEachDevice([] { UIController::Instance()->OnContinueButton(); });
    AwaitOnEachDevice([] { return LevelManager::Instance()->IsResults(); });
    // The drivers come onto the podium one by one.
    Step(30);
    EmoteManager::Instance()->ShowEmoteLocal(*EmoteManager::Instance()->EmoteDefs().at(1));
    Step(10);
    // Names the animation and the place on the podium of the figure that shows the emote. Running
    // it on both devices proves the same gesture on the same place, though the emote was started
    // on one.
    const auto gesture = [] {
        const Ref<SceneObject> figure = Scenes::FindFirst<EmoteController>()->object->Parent();
        return fmt::format("{} on {}", figure->InChildren<Animator>()->Current().name, figure->Parent()->name);
    };
    EXPECT_THAT(gesture(), testing::StartsWith("emote_dance"));
    EXPECT_EQ(other.Run(gesture).AsText(), gesture());
}

} // namespace
