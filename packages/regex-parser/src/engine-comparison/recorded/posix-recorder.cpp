// Writes down which patterns of a list Boost.Regex refuses, and why: the pattern, a tab, the message.
//
//   c++ -std=c++17 posix-recorder.cpp -licuuc -licui18n -o /tmp/posix-recorder
//   /tmp/posix-recorder extended < ../patterns/posix-ere.txt > posix-ere.txt
//   /tmp/posix-recorder basic < ../patterns/posix-bre.txt > posix-bre.txt

#include <boost/regex/icu.hpp>
#include <iostream>
#include <string>

int main(int argc, char** argv) {
  const bool basic = argc > 1 && std::string(argv[1]) == "basic";
  // Without a locale's collation a range goes from code point to code point.
  const auto syntax =
      (basic ? boost::regex::basic : boost::regex::extended) & ~boost::regex::collate;
  for (std::string pattern; std::getline(std::cin, pattern);) {
    if (pattern.empty() || pattern.rfind("//", 0) == 0) continue;
    try {
      boost::make_u32regex(pattern, syntax);
    } catch (const std::exception& error) {
      const std::string message = error.what();
      std::cout << pattern << '\t' << message.substr(0, message.find("  The error")) << '\n';
    }
  }
}
