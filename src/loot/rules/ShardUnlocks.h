#pragma once

#include <string_view>

class PosterData;

/// The way from shards over a poster to a superstar, as client and server both see it.
namespace ShardUnlocks {

/// Returns the poster that a recipe makes of these shards, or null.
const PosterData* FindPoster(std::string_view shardId);
/// Tells whether the poster's superstar joins without being asked for, because he takes no fee. The server then turns
/// his complete shards into the poster, and the client recruits him with it.
bool RecruitsByItself(const PosterData& poster);

}  // namespace ShardUnlocks
