#pragma once

#include "mail/MailManager.h"

// Letters for the samples of the mail's screens.
namespace SampleMail {

/// The first holds everything that a letter can have.
std::vector<MailPtr> MakeLetters();
/// Returns a manager with these letters.
Ref<MailManager> Fill();

}  // namespace SampleMail
