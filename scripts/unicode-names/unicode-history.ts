/**
 * Supplies the name generator with script and block versions and with aliases, all keyed by the
 * published spelling with underscores. The version tables are written by version for easy reading
 * and turned round while the module loads: `15: "Kawi Nag_Mundari"` becomes `{ Kawi: 15,
 * Nag_Mundari: 15 }`. Object keys arrive as strings, hence the conversion to a number that can be
 * compared. Names must be parted by exactly one space, as a second one would add an empty name. A
 * name that is absent has no version, which the generator reads as 0 and so as known to all
 * engines; a misspelt name would therefore let its script or block into flavours that lack it.
 */
const versions = (table: Record<number, string>): Record<string, number> =>
  Object.fromEntries(
    Object.entries(table).flatMap(([version, names]) =>
      names.split(" ").map((name) => [name, Number(version)]),
    ),
  );

/** The version of Unicode that brought a script; the others are older than all engines. */
export const scriptVersions = versions({
  8: "Ahom Anatolian_Hieroglyphs Hatran Multani Old_Hungarian SignWriting",
  9: "Adlam Bhaiksuki Marchen Newa Osage Tangut",
  10: "Masaram_Gondi Nushu Soyombo Zanabazar_Square",
  11: "Dogra Gunjala_Gondi Hanifi_Rohingya Makasar Medefaidrin Old_Sogdian Sogdian",
  12: "Elymaic Nandinagari Nyiakeng_Puachue_Hmong Wancho",
  13: "Chorasmian Dives_Akuru Khitan_Small_Script Yezidi",
  14: "Cypro_Minoan Old_Uyghur Tangsa Toto Vithkuqi",
  15: "Kawi Nag_Mundari",
  16: "Garay Gurung_Khema Kirat_Rai Ol_Onal Sunuwar Todhri Tulu_Tigalari",
  17: "Beria_Erfe Sidetic Tai_Yo Tolong_Siki",
});

/** The version of Unicode that brought a block; the others are older than all engines with blocks. */
export const blockVersions = versions({
  14: "Arabic_Extended_B Cypro_Minoan Ethiopic_Extended_B Kana_Extended_B Latin_Extended_F Latin_Extended_G Old_Uyghur Tangsa Toto Unified_Canadian_Aboriginal_Syllabics_Extended_A Vithkuqi Znamenny_Musical_Notation",
  15: "Arabic_Extended_C CJK_Unified_Ideographs_Extension_H CJK_Unified_Ideographs_Extension_I Cyrillic_Extended_D Devanagari_Extended_A Kaktovik_Numerals Kawi Nag_Mundari",
  16: "Egyptian_Hieroglyphs_Extended_A Garay Gurung_Khema Kirat_Rai Myanmar_Extended_C Ol_Onal Sunuwar Symbols_For_Legacy_Computing_Supplement Todhri Tulu_Tigalari",
});

/** Older names of blocks that Java keeps. */
export const javaBlockAliases: Record<string, string[]> = {
  Combining_Diacritical_Marks_For_Symbols: ["Combining_Marks_For_Symbols"],
  Cyrillic_Supplement: ["Cyrillic_Supplementary"],
  Greek_And_Coptic: ["Greek"],
};

/** The published aliases of binary properties. */
export const binaryAliases: Record<string, string[]> = {
  ASCII_Hex_Digit: ["AHex"],
  Alphabetic: ["Alpha"],
  Bidi_Control: ["Bidi_C"],
  Bidi_Mirrored: ["Bidi_M"],
  Case_Ignorable: ["CI"],
  Changes_When_Casefolded: ["CWCF"],
  Changes_When_Casemapped: ["CWCM"],
  Changes_When_Lowercased: ["CWL"],
  Changes_When_NFKC_Casefolded: ["CWKCF"],
  Changes_When_Titlecased: ["CWT"],
  Changes_When_Uppercased: ["CWU"],
  Default_Ignorable_Code_Point: ["DI"],
  Deprecated: ["Dep"],
  Diacritic: ["Dia"],
  Emoji_Component: ["EComp"],
  Emoji_Modifier: ["EMod"],
  Emoji_Modifier_Base: ["EBase"],
  Emoji_Presentation: ["EPres"],
  Extended_Pictographic: ["ExtPict"],
  Extender: ["Ext"],
  Grapheme_Base: ["Gr_Base"],
  Grapheme_Extend: ["Gr_Ext"],
  Grapheme_Link: ["Gr_Link"],
  Hex_Digit: ["Hex"],
  IDS_Binary_Operator: ["IDSB"],
  IDS_Trinary_Operator: ["IDST"],
  IDS_Unary_Operator: ["IDSU"],
  ID_Continue: ["IDC"],
  ID_Start: ["IDS"],
  Ideographic: ["Ideo"],
  Join_Control: ["Join_C"],
  Logical_Order_Exception: ["LOE"],
  Lowercase: ["Lower"],
  Modifier_Combining_Mark: ["MCM"],
  Noncharacter_Code_Point: ["NChar"],
  Other_Alphabetic: ["OAlpha"],
  Other_Default_Ignorable_Code_Point: ["ODI"],
  Other_Grapheme_Extend: ["OGr_Ext"],
  Other_ID_Continue: ["OIDC"],
  Other_ID_Start: ["OIDS"],
  Other_Lowercase: ["OLower"],
  Other_Math: ["OMath"],
  Other_Uppercase: ["OUpper"],
  Pattern_Syntax: ["Pat_Syn"],
  Pattern_White_Space: ["Pat_WS"],
  Prepended_Concatenation_Mark: ["PCM"],
  Quotation_Mark: ["QMark"],
  Regional_Indicator: ["RI"],
  Sentence_Terminal: ["STerm"],
  Soft_Dotted: ["SD"],
  Terminal_Punctuation: ["Term"],
  Unified_Ideograph: ["UIdeo"],
  Uppercase: ["Upper"],
  Variation_Selector: ["VS"],
  White_Space: ["space"],
  XID_Continue: ["XIDC"],
  XID_Start: ["XIDS"],
};
