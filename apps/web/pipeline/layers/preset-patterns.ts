/*
 * The patterns of the ready-made layers, for PCRE2 with the flag x: blanks, line breaks and what follows
 * a number sign are for the reader. The delimiter is a slash.
 */

export const cards = String.raw`# Pass over IBANs, which are longer than a card, or have letters behind the first digits
\b [A-Z]{2} \d{2} (?:(?:[ ]?\d{4}){4} | [ ]?[A-Z]{4} (?:[ ]?\d{4}){3} (?![ ]?\d{4})) [ ]?\d (*SKIP)(*FAIL)
|
# Pass over hashes, identifiers of requests and UUIDs
\b (?:[\da-fA-F]{32,} | [\da-fA-F]{8} - (?:[\da-fA-F]{4} -){3} [\da-fA-F]{12}) \b (*SKIP)(*FAIL)
|
# No decimals; and no card begins like a year or a time in milliseconds
(?<!\d | \d\.) (?=[3-6] | 2[2-7] | 8[126] | 9792 | 9860)
# 13-19 digits in one or in groups, whatever number stands before or behind them
(?:
    \d{13,19}
  | \d{4} (?<separator>[\h.-])
    (?:\d{4} \k<separator> \d{4} \k<separator> \d{1,4} (?:\k<separator> \d{3} (?!\d))? | \d{6} \k<separator> \d{4,5})
)
(?!\d)`;

/**
 * [^\W_] means a letter or digit, so the lookbehind admits an underscore: db_2026-03-14.sql gives
 * its date, a2026-03-14 gives none. The end is as strict, and 2026-03-141 is refused, but a T with
 * hours and minutes may follow.
 */
export const dates = String.raw`# Year, also behind the underscore of a file's name
(?<![^\W_]) \d{4} -
# Month
(?:0[1-9] | 1[0-2]) -
# Day
(?:0[1-9] | [12]\d | 3[01])
# Standalone date or the start of an ISO timestamp
(?= [\W_] | \z | [Tt] \d{2} : \d{2})`;

export const emailAddresses = String.raw`(?(DEFINE)
  # Web addresses write letters beyond English as %C3%BC
  (?<word>(?:[\p{Latin}\p{Greek}\p{Cyrillic}\p{M}\d] | %[c-f][\da-f] (?:%[89ab][\da-f])++)++)
  (?<label>(?&word) (?:-++ (?&word))*+)
  (?<domain>(?&label) (?:\.(?&label))++)
)
# Signs before an address stay, and so do letters of scripts that know no blanks
(?:\G | (?<![\p{Latin}\p{Greek}\p{Cyrillic}\p{M}\d.!#$%&'+\/_~-])) (?:[.!#$&'+\/~-] | % (?:[2-7][\da-f] | (?![c-f][\da-f]%)))*+ \K
(?:
    # Bounces name who was written to: list-ada=example.org@… and SRS0=x=y=example.org=ada@…
    (?<![.+=\/-]) \w++ (?:[+-] [\w.+-]*+ = (?&domain) | (?:=++ [\w.+\/-]++){2,9}+)
  | (?:[\p{Latin}\p{Greek}\p{Cyrillic}\p{M}\d.!#$&'+\/_~-]++ | %(?!40))++
)
# Web addresses write the at sign as %40
(?:@ | %40) (?&domain)`;

/**
 * The borders on both sides make the length exact: of 34 hex digits in a row, the first 32 are not
 * taken.
 */
export const hashes = String.raw`# Hex lengths used by SHA-256, SHA-1 and MD5; not proof of a hash
(?<![^\W_]) (?:[0-9a-f]{64} | [0-9a-f]{40} | [0-9a-f]{32}) (?![^\W_])`;

export const ipv4Addresses = String.raw`(?(DEFINE)
  (?<octet>25[0-5] | 2[0-4]\d | 1\d\d | [1-9]? \d)
  (?<ipv4>(?&octet) (?:\.(?&octet)){3})
)
(?<![\w.]) (?&ipv4) (?!\w | \.[\w.])`;

/**
 * Each alternative fixes how many groups stand before the double colon and limits those behind it,
 * so the total stays within eight. A group has at most four digits, which tells a port of five
 * from it: 2001:db8::7:54321 gives 2001:db8::7, and the colon with 54321 remains.
 */
export const ipv6Addresses = String.raw`(?(DEFINE)
  (?<hextet>[0-9a-f]{1,4}) (?<octet>25[0-5] | 2[0-4]\d | 1\d\d | [1-9]? \d)
  (?<ipv4>(?&octet) (?:\.(?&octet)){3})
)
# Pass over what is left of ::ffff:192.0.2.1 once its end is redacted
(?<![\w:.]) (?!::ffff:\[) (?=[0-9a-f]{0,4} :)
(?:
    # IPv4-embedded addresses
    (?:
        (?:(?&hextet):){6}
      | :: (?:(?&hextet):){0,5}
      | (?&hextet):: (?:(?&hextet):){0,4}
      | (?&hextet):(?&hextet):: (?:(?&hextet):){0,3}
      | (?&hextet) (?::(?&hextet)){2} :: (?:(?&hextet):){0,2}
      | (?&hextet) (?::(?&hextet)){3} :: (?:(?&hextet):)?
      | (?&hextet) (?::(?&hextet)){4} ::
    )
    (?&ipv4)
  | # Full and compressed hexadecimal addresses
    (?:(?&hextet):){7} (?&hextet)
  | (?:(?&hextet):){1,7} :
  | (?:(?&hextet):){1,6} :(?&hextet)
  | (?:(?&hextet):){1,5}
    (?::(?&hextet)){1,2}
  | (?:(?&hextet):){1,4}
    (?::(?&hextet)){1,3}
  | (?:(?&hextet):){1,3}
    (?::(?&hextet)){1,4}
  | (?:(?&hextet):){1,2}
    (?::(?&hextet)){1,5}
  | (?&hextet): (?::(?&hextet)){1,6}
  | : (?:(?::(?&hextet)){1,7} | :)
)
# A colon may end it, with a port or without
(?!\w | \.[\w.] | :(?!\d{5}\b | [^\w:] | \z))`;

/**
 * The captured separator has to return between all pairs, so a mix of colons and hyphens fails.
 * Six pairs may be followed by exactly eight more, and the 14 pairs of a firewall's entry are then
 * one match. Any other longer chain is refused by the lookahead, while a colon before a blank is
 * fine.
 */
export const macAddresses = String.raw`(?<![\w:.-])
(?:
    # Colon or hyphen separators, consistent throughout
    [0-9a-f]{2} (?<separator>[:-]) (?:[0-9a-f]{2} \k<separator>){4} [0-9a-f]{2}
    # Firewalls write both addresses and the type in one
    (?:(?:\k<separator> [0-9a-f]{2}){8})?
    # Cisco dotted notation
  | [0-9a-f]{4} (?:\.[0-9a-f]{4}){2}
)
(?![\w-] | \.[\w.] | :[\w:])`;

export const urls = String.raw`(?(DEFINE)
  (?<text>[^\s<>()\[\]{}"'\x60“”„«»…。，、（）「」]*+)
  # A closing bracket belongs to the URL only when it was opened there
  (?<pair>[(\[{] (?&text) [)\]}])
  (?<brackets>[(\[{] (?&text) (?:(?&pair) (?&text))*+ [)\]}])
)
(?<![a-z\d]) https?:\/\/
(?:[^\s<>()\[\]{}"'\x60“”„«»…。，、（）「」] | (?&brackets))+
# Exclude trailing sentence punctuation
(?<![.,;:!?*])`;

/**
 * Checks the shape only, not the version digit. Underscores may touch it, as in the name of a
 * file, but a 13th digit in the last group rules it out.
 */
export const uuids = String.raw`(?<![^\W_]) [0-9a-f]{8} - (?:[0-9a-f]{4} -){3} [0-9a-f]{12} (?![^\W_])`;

/** Finds the requests in an access log whose status begins with a digit. */
export const createRequestPattern = (firstDigit: number) => String.raw`# Client, identity and user
^\S+ [ ] \S+ [ ] \S+ [ ]
# Timestamp
\[[^\]\r\n]+ \][ ]
# Request
"[^"\r\n]* "[ ]
# HTTP status
${firstDigit} \d{2} [ ]`;

/** Finds the messages of an error log whose severity stands between the brackets. */
export const createMessagePattern = (severity: string) => String.raw`# Date and time
^\S+ [ ] \S+ [ ]
# Severity
\[${severity}\][ ]`;
