/*
 * Checks who hears an event when listeners are added, removed or destroyed, also in the middle of
 * a raise. Three ears append their letters to one shared text, so its content gives both the
 * listeners and their order. An ear can carry a deed that runs right after it has heard.
 */
#include "engine/base/Event.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

struct Ear : Linked {
    Ear(std::string& heard, char letter) : heard(heard), letter(letter) {}

    void Hear() {
        heard += letter;
        // The deed is taken out before it runs, so it happens in the first raise only and the
        // second shows its lasting effect.
        if (const Function<void()> once = std::exchange(then, {}))
            once();
    }
    void HearLoudly() { heard += '!'; }

    std::string& heard;
    char letter;
    Function<void()> then;
};

struct Events : testing::Test {
    Events() {
        for (Ear* ear : {a.get(), b.get(), c.get()})
            event.Add(ear, &Ear::Hear);
    }

    std::string RaiseTwice() {
        event.Raise();
        heard += ' ';
        event.Raise();
        return heard;
    }

    // The text must stand before the ears, which hold a reference to it: members are built in this
    // order and destroyed in reverse.
    std::string heard;
    Event<> event;
    std::unique_ptr<Ear> a = std::make_unique<Ear>(heard, 'a'), b = std::make_unique<Ear>(heard, 'b'),
                         c = std::make_unique<Ear>(heard, 'c');
};

} // namespace

TEST_F(Events, WhoIsAddedDuringARaiseHearsTheNext) {
    a->then = [&] { event.Add(a.get(), &Ear::HearLoudly); };
    EXPECT_EQ(RaiseTwice(), "abc abc!");
}

TEST_F(Events, WhoIsRemovedDuringARaiseStillHearsIt) {
    a->then = [&] { event.Remove(b.get(), &Ear::Hear); };
    EXPECT_EQ(RaiseTwice(), "abc ac");
}

TEST_F(Events, WhoIsDestroyedDuringARaiseIsSkipped) {
    a->then = [&] { b.reset(); };
    EXPECT_EQ(RaiseTwice(), "ac ac");
    a.reset();
    c.reset();
    EXPECT_FALSE(event.HasListeners());
}

TEST_F(Events, AnExceptionEndsTheRaisingAndReachesTheRaiser) {
    b->then = [] { throw std::runtime_error("deaf"); };
    EXPECT_THROW(event.Raise(), std::runtime_error);
    EXPECT_EQ(heard, "ab");
}

TEST_F(Events, EachRemovalTakesOneListenerAway) {
    event.Add(a.get(), &Ear::Hear);
    // This removes nothing, as HearLoudly was never added. The next line takes away the later of
    // the two equal listeners, otherwise the order would be "bca".
    event.Remove(a.get(), &Ear::HearLoudly);
    event.Remove(a.get(), &Ear::Hear);
    event.Remove(event.Add(a.get(), [&] { heard += '?'; }));
    EXPECT_EQ(RaiseTwice(), "abc abc");
}

TEST_F(Events, ListenersOfAnotherEventAreTakenAsTheyAreNow) {
    Event<> other;
    other.AddAll(event);
    event.Remove(b.get(), &Ear::Hear);
    // Event now holds only a and c, so just these leave the other event and b remains.
    other.RemoveAll(event);
    other.Raise();
    EXPECT_EQ(heard, "b");
}

TEST_F(Events, ListeningKeepsNobodyAlive) {
    event.Clear();
    // The only handle ends with this statement, and the ear with it.
    event.Add(MakeLinked<Ear>(heard, 'x'), &Ear::Hear);
    EXPECT_EQ(RaiseTwice(), " ");
}

TEST_F(Events, OtherThreadsMayAddAndRemoveWhileItIsRaised) {
    std::jthread worker([&] {
        // The added listeners do nothing, so only the raising thread writes to the text: 2000
        // raises with three ears give 6000 letters.
        for (int i = 0; i < 2000; ++i)
            event.Remove(event.Add([] {}));
    });
    for (int i = 0; i < 2000; ++i)
        event.Raise();
    EXPECT_EQ(heard.size(), 6000);
}
