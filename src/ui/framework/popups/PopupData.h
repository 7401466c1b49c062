#pragma once

#include <any>
#include <functional>
#include <optional>
#include <string>

/// A higher one takes the frame from a lower one. `None` is never shown.
enum class PopupPriority { None, Normal, QuitButton, ServerError };
enum class PopupType { Message, Prompt, Input, InputNoCancel, Warning };

/// A popup may outlive whoever asked for it: from a component, pass a `Callback<>` or a `Completion`. One that was not
/// chosen is let go when the popup closes.
using PopupButtonCallback = std::function<void()>;

struct InputFieldConfig {
    /// 0 for none.
    int characterLimit = 0;
    std::string defaultText;
    /// Shown while the field is empty.
    std::string hint = "!!ENTER_TEXT";
};

/// One modal popup. Its texts may be keys; a button without a text gets the usual one of the popup's type.
struct PopupData {
    /// The price on a prompt's positive button.
    struct Cost {
        std::string currencyID;
        int amount = 0;
    };

    std::string title;
    std::string body;
    PopupButtonCallback positiveCallback;
    PopupButtonCallback negativeCallback;
    PopupButtonCallback closeCallback;
    /// Hears each change of a warning's toggle.
    std::function<void(bool)> toggleCallback;
    std::string buttonText;
    std::string noButtonText;
    PopupPriority priority = PopupPriority::Normal;
    bool showClose = false;
    bool ignoreBackButton = false;
    std::optional<Cost> cost;
    InputFieldConfig primaryInputConfig;
    std::optional<InputFieldConfig> secondaryInputConfig;
    /// For the caller; the service never reads it.
    std::any customData;
    /// Set by the operation that shows it.
    PopupType type = PopupType::Message;

    bool TakesText() const { return type == PopupType::Input || type == PopupType::InputNoCancel; }
    bool HasOneButton() const { return type == PopupType::Message || type == PopupType::InputNoCancel; }
};
