/** The short names of general categories and their groups. */
export const generalCategories = `
  C Cc Cf Cn Co Cs L Ll Lm Lo Lt Lu M Mc Me Mn N Nd Nl No P Pc Pd Pe Pf Pi Po Ps S Sc Sk Sm So Z
  Zl Zp Zs
`;

/** The categories of PCRE's own making. */
export const pcreCategories = "Any L& Xan Xps Xsp Xuc Xwd";

/**
 * Written in lower case because the PCRE2 config squashes a name before it looks it up, while the
 * set built from this table compares exactly. For "bc:AL" the key "bc" selects the bidi classes,
 * and "AL" becomes "al", which is found. An entry with capitals, hyphens or underscores would
 * never match. Some names, such as "l" and "s", are general categories as well; that config turns
 * off bare bidi classes, so a body of "L" is read as a category and the key is needed to reach
 * this table.
 */
export const pcre2BidiClasses =
  "al an b bn cs en es et fsi l lre lri lro nsm on pdf pdi r rle rli rlo s ws";

/** Java's character classes; those in "Is" have no name without it. */
export const javaClasses = `
  LD Lower Upper ASCII Alpha Digit Alnum Punct Graph Print Blank Cntrl XDigit Space
  javaLowerCase javaUpperCase javaAlphabetic javaIdeographic javaTitleCase javaDigit javaDefined
  javaLetter javaLetterOrDigit javaJavaIdentifierStart javaJavaIdentifierPart
  javaUnicodeIdentifierStart javaUnicodeIdentifierPart javaIdentifierIgnorable javaSpaceChar
  javaWhitespace javaISOControl javaMirrored IsAlphabetic IsIdeographic IsLetter IsLowercase
  IsUppercase IsTitlecase IsPunctuation IsControl IsWhite_Space IsDigit IsHex_Digit
  IsNoncharacter_Code_Point IsAssigned
`;

/** The blocks of Unicode 4 below U+10000, which is where .NET's table ends. */
export const dotnetBlocks = `
  IsAlphabeticPresentationForms IsArabic IsArabicPresentationForms-A IsArabicPresentationForms-B
  IsArmenian IsArrows IsBasicLatin IsBengali IsBlockElements IsBopomofo IsBopomofoExtended
  IsBoxDrawing IsBraillePatterns IsBuhid IsCJKCompatibility IsCJKCompatibilityForms
  IsCJKCompatibilityIdeographs IsCJKRadicalsSupplement IsCJKSymbolsandPunctuation
  IsCJKUnifiedIdeographs IsCJKUnifiedIdeographsExtensionA IsCherokee IsCombiningDiacriticalMarks
  IsCombiningDiacriticalMarksforSymbols IsCombiningHalfMarks IsCombiningMarksforSymbols
  IsControlPictures IsCurrencySymbols IsCyrillic IsCyrillicSupplement IsDevanagari IsDingbats
  IsEnclosedAlphanumerics IsEnclosedCJKLettersandMonths IsEthiopic IsGeneralPunctuation
  IsGeometricShapes IsGeorgian IsGreek IsGreekExtended IsGreekandCoptic IsGujarati IsGurmukhi
  IsHalfwidthandFullwidthForms IsHangulCompatibilityJamo IsHangulJamo IsHangulSyllables
  IsHanunoo IsHebrew IsHighPrivateUseSurrogates IsHighSurrogates IsHiragana IsIPAExtensions
  IsIdeographicDescriptionCharacters IsKanbun IsKangxiRadicals IsKannada IsKatakana
  IsKatakanaPhoneticExtensions IsKhmer IsKhmerSymbols IsLao IsLatin-1Supplement
  IsLatinExtended-A IsLatinExtended-B IsLatinExtendedAdditional IsLetterlikeSymbols IsLimbu
  IsLowSurrogates IsMalayalam IsMathematicalOperators IsMiscellaneousMathematicalSymbols-A
  IsMiscellaneousMathematicalSymbols-B IsMiscellaneousSymbols IsMiscellaneousSymbolsandArrows
  IsMiscellaneousTechnical IsMongolian IsMyanmar IsNumberForms IsOgham
  IsOpticalCharacterRecognition IsOriya IsPhoneticExtensions IsPrivateUse IsPrivateUseArea
  IsRunic IsSinhala IsSmallFormVariants IsSpacingModifierLetters IsSpecials
  IsSuperscriptsandSubscripts IsSupplementalArrows-A IsSupplementalArrows-B
  IsSupplementalMathematicalOperators IsSyriac IsTagalog IsTagbanwa IsTaiLe IsTamil IsTelugu
  IsThaana IsThai IsTibetan IsUnifiedCanadianAboriginalSyllabics IsVariationSelectors
  IsYiRadicals IsYiSyllables IsYijingHexagramSymbols
`;

/** The POSIX flavours' names for general categories; "l*" stands for all letters. */
export const posixCategories = `
  c* cc cf closepunctuation cn co connectorpunctuation control cs currencysymbol dashpunctuation
  decimaldigitnumber enclosingmark finalpunctuation format initialpunctuation l* letter
  letternumber lineseparator ll lm lo lowercaseletter lt lu m* mark mathsymbol mc me mn
  modifierletter modifiersymbol n* nd nl no nonspacingmark notassigned number openpunctuation
  other otherletter othernumber otherpunctuation othersymbol p* paragraphseparator pc pd pe pf
  pi po privateuse ps punctuation s* sc separator sk sm so spaceseparator spacingcombiningmark
  surrogate symbol titlecase titlecaseletter uppercaseletter z* zl zp zs
`;

/** The names of all other character classes of the POSIX flavours. */
export const posixClasses = `
  alnum alpha any ascii assigned blank cntrl d digit graph h l lower print punct s space u
  unicode upper v w word xdigit
`;
