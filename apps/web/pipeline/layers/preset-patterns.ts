/*
 * The patterns of the ready-made layers, for PCRE2 with the flag x: blanks, line breaks and what follows
 * a number sign are for the reader. The delimiter is a slash.
 */

export const cards = String.raw`# 13-19 digits, whatever number stands before or behind them
(?<!\d)
(?:
    # In groups; no card begins like a year
    (?:(?:[3-6]\d | 2[2-7] | 8[12]) \d{2} | 9792) (?<separator>[ -])
    (?:\d{4} \k<separator> \d{4} \k<separator> \d{1,4} (?:\k<separator> \d{3} (?!\d))? | \d{6} \k<separator> \d{4,5})
  | \d{13,19}
)
(?!\d)`;

export const dates = String.raw`# Year, also behind the underscore of a file's name
(?<![^\W_]) \d{4} -
# Month
(?:0[1-9] | 1[0-2]) -
# Day
(?:0[1-9] | [12]\d | 3[01])
# Standalone date or the start of an ISO timestamp
(?= [\W_] | \z | [Tt] \d{2} : \d{2})`;

export const emailAddresses = String.raw`(?(DEFINE)
  (?<letter>[\p{Latin}\d])
  (?<atom>[\p{Latin}\d!#$%&'*+\/?^_\x60{|}~-]++)
  (?<label>(?&letter) (?:(?:(?&letter) | -){0,61} (?&letter))?)
)
# Common unquoted email addresses; a letter of another script may stand right beside one
(?<![\p{Latin}\d_.@]) (?>(?:(?&letter) | _) (?&atom)? (?:\.(?&atom))*) (?:@ | (*SKIP)(*FAIL)) (?&label)
(?:\.(?&label))+
(?![\p{Latin}\d_@-] | \.[\p{Latin}\d_-])`;

export const hashes = String.raw`# Hex lengths used by SHA-256, SHA-1 and MD5; not proof of a hash
(?<![^\W_]) (?:[0-9a-f]{64} | [0-9a-f]{40} | [0-9a-f]{32}) (?![^\W_])`;

export const ipv4Addresses = String.raw`(?(DEFINE)
  (?<octet>25[0-5] | 2[0-4]\d | 1\d\d | [1-9]? \d)
  (?<ipv4>(?&octet) (?:\.(?&octet)){3})
)
(?<![\w.]) (?&ipv4) (?!\w | \.[\w.])`;

export const ipv6Addresses = String.raw`(?(DEFINE)
  (?<hextet>[0-9a-f]{1,4}) (?<octet>25[0-5] | 2[0-4]\d | 1\d\d | [1-9]? \d)
  (?<ipv4>(?&octet) (?:\.(?&octet)){3})
)
(?<![\w:.])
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
  (?<plain>[^\s<>()\[\]{}"'\x60“”„«»…。，、（）「」]++)
  # A closing bracket belongs to the URL only when it was opened there
  (?<inner>(?:(?&plain) | (?&brackets))*+)
  (?<brackets>\( (?&inner) \) | \[ (?&inner) \] | \{ (?&inner) \})
)
(?<![a-z\d]) https?:\/\/
(?:[^\s<>()\[\]{}"'\x60“”„«»…。，、（）「」] | (?&brackets))+
# Exclude trailing sentence punctuation
(?<![.,;:!?*])`;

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
