#include "localserver/rooms/RaceRoom.h"

#include "localserver/league/Bots.h"
#include "localserver/rooms/SharedDocument.h"
#include "localserver/store/ServerWorld.h"
#include "net/game/MultiplayerData.h"
#include "net/room/RemoteCall.h"
#include "net/room/RoomKeys.h"
#include "net/transport/MultiplayerHelper.h"

#include <algorithm>

namespace {

constexpr double longestRaceSeconds = 3600;
/// Who is slow to tell has a slow machine or line, but nobody tells much later than they finish.
constexpr double longestDelay = 3;
/// As a share of a very good driver's time. The strongest bots have come down to 0.8 beside a much faster player, and
/// some parties have more boosts.
constexpr double fastestBot = 0.65;

/// A kart's state comes after its owner and the item id 0.
constexpr int kartStateAt = sizeof(MemberId) + sizeof(int64_t);

std::optional<MemberId> OwnerOfKartState(const Message& message) {
    const std::string_view payload = message.StringValue();
    const std::string itemZero(sizeof(int64_t), '\0');
    if (payload.size() < sizeof(MemberId) || !payload.substr(sizeof(MemberId)).starts_with(itemZero))
        return std::nullopt;
    int position = 0;
    return MultiplayerHelper::BufferReadUInt(message.Data, position);
}

/// A client shows the time 0 as "did not finish", and one below as "disconnected".
Json ResultEntry(const Racer& racer, bool hasLeft) {
    Json entry = Json::Object({{"ClientID", racer.id},
                               {RoomKeys::totalTime, hasLeft && racer.totalTime == 0 ? -1 : racer.totalTime},
                               {"DeltaSkillRating", racer.reward ? racer.reward->trophies : 0},
                               {"Placement", racer.place + 1}});
    if (racer.playerId != 0)
        entry.Set("HasChest", racer.reward && racer.reward->hasChest);
    return entry;
}

} // namespace

RaceRoom::RaceRoom(ServerWorld& world, std::string name)
    : ServerRoom(world, std::move(name)), lastUpdate(world.clock.Seconds()) {
    weapons.ParseWeapons(world.Data().Weapons);
    Enter(Phase::Gathering);
}

void RaceRoom::Enter(Phase next) {
    phase = next;
    phaseBegan = world.clock.Seconds();
}

double RaceRoom::SecondsInPhase() const {
    return world.clock.Seconds() - phaseBegan;
}

void RaceRoom::Update() {
    NoteStandstill();
    switch (phase) {
    case Phase::Gathering:
        return UpdateGathering();
    case Phase::Loading:
        return UpdateLoading();
    case Phase::Racing:
        return UpdateRacing();
    case Phase::Finished:
        return UpdateFinished();
    }
}

/// The server's machine may have slept or been overloaded. That is no driver's delay.
void RaceRoom::NoteStandstill() {
    constexpr double longestHitch = 2;
    const double now = world.clock.Seconds();
    const double pause = now - std::exchange(lastUpdate, now);
    if (pause < longestHitch)
        return;
    standstill = pause;
    endOfBacklog = now + longestDelay;
}

/// By which what is read now may have been waiting for the server.
double RaceRoom::SecondsLate() const {
    return world.clock.Seconds() < endOfBacklog ? standstill : 0;
}

void RaceRoom::PublishSpawnOrder() {
    std::vector<const RoomMember*> order;
    for (const RoomMember& member : members)
        order.push_back(&member);
    world.random.Shuffle(order);
    std::ranges::stable_partition(order, &RoomMember::IsBot);
    Json ids = Json::List();
    for (const RoomMember* member : order)
        ids.Append(member->id);
    Publish({{RoomKeys::spawnOrder, std::move(ids)}});
}

Json RaceRoom::NewBotUser(int trophies) const {
    std::vector<Json> others;
    for (const RoomMember& member : members)
        others.push_back(member.data["User"]);
    // The master's client drives the bots, and multiplies their skill by the same number.
    return Bots::NewUser(world, trophies, Find(masterId)->botDifficulty, others,
                         SharedDocument::TextIn(data, RoomKeys::forcedKart));
}

void RaceRoom::BeginRace() {
    racers.clear();
    for (const RoomMember& member : members)
        racers.push_back({member.id, member.playerId, member.trophies});
    endForBots = std::numeric_limits<double>::infinity();
    startTime = std::numeric_limits<double>::infinity();
    weapons.OnRaceStart(data);
    referee.OnRaceStart();
    Enter(Phase::Loading);
}

void RaceRoom::UpdateLoading() {
    const auto& timing = world.Data().Settings.Race;
    const auto isThere = [](const RoomMember& member) {
        return member.IsBot() || SharedDocument::IsSet(member.data, RoomKeys::isReady);
    };
    if (!std::ranges::all_of(members, isThere) && SecondsInPhase() < timing.AllowSceneLoadTime)
        return;
    startTime = world.clock.Seconds() + timing.IntroTime + timing.CountdownTime;
    Publish({{"startTime", startTime}});
    Enter(Phase::Racing);
}

/// 0 until the member has finished.
double RaceRoom::FinishTimeOf(const Racer& racer, const RoomMember& member) const {
    const double told = SharedDocument::NumberIn(member.data, RoomKeys::totalTime);
    if (told <= 0 || told == racer.timeBeforeStart)
        return 0;
    const double sinceStart = world.clock.Seconds() - startTime;
    return std::min(told < sinceStart - longestDelay - SecondsLate() ? sinceStart : told, longestRaceSeconds);
}

void RaceRoom::UpdateRacing() {
    const double now = world.clock.Seconds();
    bool isPersonDriving = false, isBotDriving = false;
    for (Racer& racer : racers) {
        const RoomMember* member = Find(racer.id);
        if (!member || racer.totalTime > 0)
            continue;
        if (now < startTime)
            racer.timeBeforeStart = SharedDocument::NumberIn(member->data, RoomKeys::totalTime);
        racer.totalTime = FinishTimeOf(racer, *member);
        if (racer.totalTime > 0) {
            racer.splits.Finish(now);
        } else {
            racer.splits.Follow(member->data, now);
            (member->IsBot() ? isBotDriving : isPersonDriving) = true;
        }
    }
    if (!isPersonDriving)
        endForBots = std::min(endForBots, now + (isBotDriving && PersonCount() > 0 ? secondsForBotsToFinish : 0));
    // Others may have finished while the server stood still, and their word is yet to be read.
    const bool awaitsBacklog = SecondsLate() > 0 && PersonCount() > 0;
    if (awaitsBacklog || now < std::min(endForBots, EndForTheSlow()))
        return;
    JudgeBots();
    if (!isPersonDriving)
        EstimateBots();
    Finish();
}

/// Whoever has finished gives the others their last seconds.
double RaceRoom::EndForTheSlow() const {
    double end = std::numeric_limits<double>::infinity();
    for (const Racer& racer : racers) {
        if (racer.totalTime == 0)
            continue;
        const auto isFurther = [&](const Racer& other) {
            return other.playerId != 0 && other.totalTime == 0 && Find(other.id) &&
                   !racer.splits.HasDrivenAsFarAs(other.splits);
        };
        const double finish = std::max(racer.splits.Last(), startTime + shortestRace);
        // A finish that can't be must hurry nobody, but nobody may hold up the results for long by doubting a true one.
        const double patience = std::ranges::any_of(racers, isFurther) ? (finish - startTime) / 2 : 0;
        end = std::min(end, finish + patience + world.Data().Settings.FinishTimeLimit);
    }
    return end;
}

/// A person's game has the word on its own time, but the master's not on that of everybody's rivals: a bot that can't
/// have finished is still on its way. In doubt it is behind the people.
void RaceRoom::JudgeBots() {
    for (Racer& bot : racers) {
        const auto hasSeenMore = [&](const Racer& other) {
            return other.playerId != 0 && !bot.splits.HasDrivenAsFarAs(other.splits);
        };
        if (bot.playerId == 0 &&
            (bot.totalTime < shortestRace * fastestBot || std::ranges::any_of(racers, hasSeenMore)))
            bot.totalTime = 0;
    }
}

/// Nobody waits for the bots that are still on their way: they come in behind, by the gaps that they have now.
void RaceRoom::EstimateBots() {
    constexpr float shortestGap = 0.1f, longestGap = 0.6f;
    const Racer& model = *std::ranges::max_element(
        racers, {}, [](const Racer& racer) { return std::pair(racer.totalTime > 0, racer.splits.Count()); });
    if (model.totalTime == 0)
        return;
    const auto estimate = [&, now = world.clock.Seconds()](const Racer* bot) {
        return model.totalTime + bot->splits.GapBehind(model.splits, now);
    };
    std::vector<Racer*> late;
    double time = 0;
    for (Racer& racer : racers) {
        time = std::max(time, racer.totalTime);
        if (racer.playerId == 0 && racer.totalTime == 0 && Find(racer.id))
            late.push_back(&racer);
    }
    std::ranges::stable_sort(late, {}, estimate);
    for (Racer* bot : late)
        bot->totalTime = time = std::max(time, estimate(bot)) + world.random.Float(shortestGap, longestGap);
}

void RaceRoom::Finish() {
    std::ranges::stable_sort(racers, {},
                             [](const Racer& racer) { return std::pair(racer.totalTime == 0, racer.totalTime); });
    for (int place = 0; Racer & racer : racers)
        racer.place = racer.totalTime > 0 ? place++ : static_cast<int>(racers.size()) - 1;
    Enter(Phase::Finished);
    // First: a client logs in again as soon as it has the results.
    OnPlacesKnown();
    Json results = Json::List();
    for (const Racer& racer : racers)
        results.Append(ResultEntry(racer, !Find(racer.id)));
    Publish({{"Results", std::move(results)}});
}

void RaceRoom::OnRoomCommand(const RoomMember& sender, const Json& command) {
    if (command.Has("RequestWeapon"))
        GiveWeapon(sender, command);
    else if (command.Has("RoomData") && sender.id == masterId)
        ChangeRoomData(sender, command["RoomData"]);
}

/// A new master's first delta repeats all of the room data, so what isn't its to write is left out, not refused.
void RaceRoom::ChangeRoomData(const RoomMember& sender, const Json& wanted) {
    Json delta = Json::Object();
    for (const auto& [key, change] : wanted.Members())
        if (MayMasterWrite(key))
            delta.Set(key, change);
    if (delta.Size() == 0)
        return;
    data = SharedDocument::Patched(data, delta);
    Broadcast(Message::Command(Json::Object({{"RoomData", std::move(delta)}})), sender.id);
}

void RaceRoom::GiveWeapon(const RoomMember& sender, const Json& request) {
    const RoomMember* member = Controlled(sender, request["ID"].As<MemberId>());
    const double now = world.clock.Seconds();
    if (!member || now < startTime || !referee.HasReachedBox(member->id, now))
        return;
    const std::string weapon = weapons.GetRandomWeapon(
        {member->id, member->IsBot(), request.Get<int>("Position"), request.Get<float>("RequestWeapon")},
        world.clock.Now(), world.random);
    referee.Give(member->id, weapon);
    SendMessage(*sender.connection, Message::Command(Json::Object({{"Weapon", weapon}, {"ID", member->id}})));
}

void RaceRoom::OnRelay(const RoomMember& sender, const Message& message) {
    if (RemoteCall::IsIn(message))
        return PassOnCall(sender, message);
    if (const std::optional<MemberId> owner = OwnerOfKartState(message)) {
        if (!Controlled(sender, *owner))
            return;
        const auto racer = std::ranges::find(racers, *owner, &Racer::id);
        const std::optional<MultiplayerData> state = MultiplayerData::Parse(message.Data, kartStateAt);
        if (racer != racers.end() && state) {
            const double now = world.clock.Seconds();
            const bool drives = racer->splits.DrivesTo(state->position, Length(state->velocity), now);
            racer->splits.MoveTo(state->position, now);
            if (!drives)
                return;
        }
    }
    ServerRoom::OnRelay(sender, message);
}

void RaceRoom::PassOnCall(const RoomMember& sender, const Message& message) {
    std::optional<RemoteCall> call = RemoteCall::Read(message);
    if (!call)
        throw std::runtime_error("its call can't be read");
    // The master also looks after what those have left behind who are gone.
    const auto drives = [&](MemberId id) {
        return Find(id) ? Controlled(sender, id) != nullptr : sender.id == masterId;
    };
    // Developers have weapons that no box has given.
    if (world.isForDevelopers || referee.Judge(*call, drives))
        ServerRoom::OnRelay(sender, call->ToMessage());
}
