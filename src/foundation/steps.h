// An ordered list of steps that each subsystem adds its own to: what happens at start-up, when a valuation is
// opened, saved, closed ... What isn't built isn't in the list.
#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

template <class... Arguments> class Steps {
public:
    using Action = std::function<void(Arguments...)>;
    struct Step {
        int order;
        std::string name;
        Action action;
    };

    // Steps run by their order; those of the same order as they were added.
    void add(int order, std::string name, Action action)
    {
        auto after = std::upper_bound(steps.begin(), steps.end(), order,
                                      [](int value, const Step &step) { return value < step.order; });
        steps.insert(after, {order, std::move(name), std::move(action)});
    }
    void run(Arguments... arguments) const
    {
        for (const Step &step : steps)
            step.action(arguments...);
    }
    const std::vector<Step> &list() const { return steps; }
    void clear() { steps.clear(); }

private:
    std::vector<Step> steps;
};
