#pragma once

/// The tutorial, as lists and toasts see it: while the first one runs, lists stand still and toasts are dropped.
class IFirstTutorial {
public:
    virtual bool IsFirstTutorialComplete() const = 0;
};
