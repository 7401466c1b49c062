#pragma once

#include <set>
#include <string>
#include <vector>

/// What a guide in docs/ names as a column of a table.
struct GuideColumn {
    /// "docs/mail.md, line 12"
    std::string place;
    /// One of these tables has the column: "db_Gems.json".
    std::set<std::string> files;
    /// A "*" stands for what the guide leaves open.
    std::string name;
};

/// Guides name a table's columns in backticks: in the row that begins with the table's name, or one by one below the
/// word "column". Those in docs/content/ also do it in paragraphs that begin with the table's name.
std::vector<GuideColumn> ReadGuideColumns();
