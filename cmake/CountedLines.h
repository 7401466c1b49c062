#pragma GCC system_header  // g++ would warn
// COMPONENT and SCREEN name what they declare after its line. In a group of sources, many files share one line number.
#undef __LINE__
#define __LINE__ __COUNTER__
