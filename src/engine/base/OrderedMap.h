#pragma once

#include <initializer_list>
#include <utility>
#include <vector>

/// A small map that keeps its entries in the order in which they came, as documents do.
template<class K, class V>
class OrderedMap {
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<K, V>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> first) : entries(first) {}

    template<class Key>
    auto* Find(this auto& self, const Key& key) {
        for (auto& entry : self.entries)
            if (entry.first == key)
                return &entry.second;
        return static_cast<decltype(&self.entries[0].second)>(nullptr);
    }
    template<class Key>
    bool Has(const Key& key) const {
        return Find(key) != nullptr;
    }
    V& operator[](const K& key) {
        V* found = Find(key);
        return found ? *found : entries.emplace_back(key, V{}).second;
    }
    template<class Key>
    bool Remove(const Key& key) {
        return std::erase_if(entries, [&](const value_type& entry) { return entry.first == key; }) > 0;
    }

    auto begin(this auto& self) { return self.entries.begin(); }
    auto end(this auto& self) { return self.entries.end(); }
    std::size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    void clear() { entries.clear(); }
    bool operator==(const OrderedMap&) const = default;

private:
    std::vector<value_type> entries;
};
