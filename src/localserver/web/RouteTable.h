#pragma once

#include "localserver/web/Call.h"

#include <type_traits>

/// Which function answers which request.
///
///     void StartChest(Call& call, int chestId) { ... call.Me() ... Require(isIdle, "A chest is opening"); }
///     routes.Get("/economy/chest/start/{chest}", StartChest);
///
/// Each `{name}` is a parameter after the `Call`: an `int` or a `const std::string&`. A handler that returns nothing is
/// answered with the caller's record, one that returns `Json` or a text with that. A route needs a logged-in caller
/// unless it is marked `Public()`, and its reply is kept for resends unless it is marked `ReadOnly()`. Where two routes
/// fit, a fixed word goes before an argument.
class RouteTable {
public:
    using Arguments = std::vector<std::string>;

    struct Route {
        std::string method;
        std::vector<std::string> segments;
        std::function<std::string(Call&, const Arguments&)> answer;
        bool isPublic = false;
        bool isReadOnly = false;

        void Public() { isPublic = true; }
        void ReadOnly() { isReadOnly = true; }
    };

    struct Match {
        const Route* route = nullptr;
        Arguments arguments;
    };

    template<class Handler>
    Route& Get(std::string_view pattern, Handler handler) {
        return Add("GET", pattern, std::function(std::move(handler)));
    }
    template<class Handler>
    Route& Post(std::string_view pattern, Handler handler) {
        return Add("POST", pattern, std::function(std::move(handler)));
    }

    /// Refuses a request that no route fits. A slash at the path's end makes no difference.
    Match Find(std::string_view method, std::string_view path) const;

private:
    template<class Result, class... Parameters>
    Route& Add(std::string_view method, std::string_view pattern, std::function<Result(Call&, Parameters...)> handler) {
        const auto answer = [handler = std::move(handler)](Call& call, const Arguments& arguments) {
            [[maybe_unused]] auto next = arguments.begin();
            // Braces take the arguments from left to right.
            const std::tuple<Call&, std::decay_t<Parameters>...> values{call,
                                                                        Convert<std::decay_t<Parameters>>(*next++)...};
            if constexpr (std::is_void_v<Result>) {
                std::apply(handler, values);
                return call.UserReply().Text();
            } else if constexpr (std::same_as<Result, Json>) {
                return std::apply(handler, values).Text();
            } else {
                return std::apply(handler, values);
            }
        };
        return Insert({std::string(method), {}, answer}, pattern, sizeof...(Parameters));
    }

    template<class T>
    static T Convert(const std::string& argument) {
        if constexpr (std::same_as<T, int>)
            return NumberIn(argument);
        else
            return argument;
    }

    static int NumberIn(const std::string& argument);
    Route& Insert(Route route, std::string_view pattern, size_t parameterCount);

    std::vector<Route> routes;
};
