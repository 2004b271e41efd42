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

    // Steps run by their order; those of the same order as they were added. One that has the name of an earlier step
    // takes its place, so a subsystem may add its steps whenever it is set up.
    void add(int order, const std::string &name, Action action)
    {
        std::erase_if(steps, [&name](const Step &step) { return step.name == name; });
        auto after = std::upper_bound(steps.begin(), steps.end(), order,
                                      [](int value, const Step &step) { return value < step.order; });
        steps.insert(after, {order, name, std::move(action)});
    }
    void run(Arguments... arguments) const
    {
        for (const Step &step : steps)
            step.action(arguments...);
    }

private:
    struct Step {
        int order;
        std::string name;
        Action action;
    };
    std::vector<Step> steps;
};
