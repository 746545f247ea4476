#pragma once

#include "engine/base/Event.h"
#include "engine/interface/RectTransform.h"
#include "engine/scene/SceneObject.h"

/// The base of the rows of an `InfiniteScrollContent<T>`.
template<class T>
class InfiniteScrollContainer : public UiComponent {
public:
    /// Fills the row from one item.
    virtual void SetData(const T& item) = 0;
};

/// All of an `InfiniteScrollContent` that doesn't depend on the type of its items.
class InfiniteScrollBase : public UiComponent {
public:
    /// Raised in every late frame in which the last item has a row.
    Event<> LastItemReached;
    /// The template of a row. Its height is its `LayoutItem`'s preferred one, or else its rectangle's.
    Ref<SceneObject> containerPrefab;
    /// The number of rows. With a preferred height it is raised at the start until they fill the viewport.
    int containerCount = 0;
    Ref<RectTransform> viewport;

    static void Describe(Description<InfiniteScrollBase>& d);

    // The items that have the top and the bottom row.
    int TopIndex() const { return topIndex; }

    void OnEnable() override;
    void OnStart() override;
    void OnLateFrame() override;

protected:
    virtual Routine Initialize();
    virtual int ItemCount() const = 0;
    /// Empty if the object has no row component of the right type.
    virtual Ref<UiComponent> ContainerOn(const SceneObject& row) const = 0;
    virtual void Bind(UiComponent& container, int index) = 0;
    /// Shows the items that were given before there were rows.
    virtual void TakeWaitingData() = 0;

    bool IsReady() const { return init && containerInit; }
    void ResizeContent(bool reset);
    void UpdateContainers();

private:
    Routine CreateContainers();
    std::optional<float> PreferredRowHeight() const;
    bool CreateContainer(int index);
    UiComponent& ContainerOf(int index) const;
    void PlaceContainer(int index);
    void ShowItem(int index);
    bool RecycleOne();

    std::vector<Ref<UiComponent>> contentContainers;
    int topIndex = 0;
    int bottomIndex = 0;
    float childHeight = 560;
    RoutineHandle startUp;
    bool started = false;
    bool init = false;
    bool containerInit = false;
};

/// Shows a long list in a scroll view with a small pool of rows: one that leaves the viewport at one edge comes back at
/// the other with the next item. It sits on the scroll view's content.
template<class T>
class InfiniteScrollContent : public InfiniteScrollBase {
public:
    /// Takes effect once the rows exist. With `resetContainers` the list goes back to its top.
    void UpdateData(std::vector<T> dataList, bool resetContainers) {
        waitingData = std::move(dataList);
        waitingReset |= resetContainers;
        if (IsReady())
            TakeWaitingData();
    }

protected:
    int ItemCount() const override { return static_cast<int>(data.size()); }
    Ref<UiComponent> ContainerOn(const SceneObject& row) const override {
        return row.Get<InfiniteScrollContainer<T>>();
    }
    void Bind(UiComponent& container, int index) override {
        static_cast<InfiniteScrollContainer<T>&>(container).SetData(data[index]);
    }

    std::vector<T> data;

private:
    void TakeWaitingData() override {
        if (!waitingData)
            return;
        data = *std::exchange(waitingData, std::nullopt);
        ResizeContent(std::exchange(waitingReset, false));
        UpdateContainers();
    }

    std::optional<std::vector<T>> waitingData;
    bool waitingReset = false;
};
