/** The languages that code can be generated in, in the order in which they are listed. */
export const CODE_LANGUAGES = [
  { value: "autoit", label: "AutoIt" },
  { value: "csharp", label: "C# (.NET 10)" },
  { value: "cpp", label: "C++ (Boost)" },
  { value: "cpp_std_regex", label: "C++ (std::regex)" },
  { value: "golang", label: "Golang" },
  { value: "grep", label: "grep" },
  { value: "java", label: "Java" },
  { value: "javascript", label: "JavaScript" },
  { value: "perl", label: "Perl" },
  { value: "php", label: "PHP" },
  { value: "python", label: "Python" },
  { value: "ruby", label: "Ruby" },
  { value: "rust", label: "Rust" },
  { value: "SED", label: "SED" },
  { value: "swift5_2", label: "Swift 5.2" },
];
