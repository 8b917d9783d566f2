import java.io.IOException;
import java.lang.reflect.Field;
import java.lang.reflect.Method;
import java.lang.reflect.Modifier;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Comparator;
import java.util.HashMap;
import java.util.LinkedHashMap;
import java.util.LinkedHashSet;
import java.util.List;
import java.util.Locale;
import java.util.Map;
import java.util.Set;
import java.util.function.IntPredicate;
import java.util.function.IntUnaryOperator;
import java.util.regex.Matcher;
import java.util.regex.Pattern;
import java.util.regex.PatternSyntaxException;

/**
 * Asks the running Java what it knows about every code point and writes it down for the engine:
 * `java UnicodeTables.java <folder>` makes `unicode-tables.json` and `character-names.json`, for `../unicode`.
 *
 * A set of code points is written as run lengths in base 36, separated by blanks: first how many
 * code points from 0 on are outside, then how many are inside, and so on.
 */
public class UnicodeTables {
  static final int CODE_POINTS = 0x110000;

  public static void main(String[] arguments) throws IOException {
    Path folder = Path.of(arguments[0]);
    Map<String, Object> tables = new LinkedHashMap<>();
    tables.put("properties", properties());
    tables.put("scripts", scripts());
    tables.put("blocks", blocks());
    tables.put("upperCase", mapping(Character::toUpperCase));
    tables.put("lowerCase", mapping(Character::toLowerCase));
    tables.put("graphemeClasses", graphemeClasses());
    Files.writeString(folder.resolve("unicode-tables.json"), json(tables, 0) + "\n");
    Files.writeString(folder.resolve("character-names.json"), json(names(), 0) + "\n");
  }

  /**
   * Every name that `\p{…}` takes as it stands, apart from scripts and blocks. A set that an earlier
   * name has too is written as "=" and that name.
   */
  static Map<String, Object> properties() {
    Set<String> names = new LinkedHashSet<>();
    for (char first = 'A'; first <= 'Z'; first++) {
      names.add("" + first);
      for (char second = '0'; second <= 'z'; second++) names.add("" + first + second);
    }
    for (String posix : "ASCII Alnum Alpha Blank Cntrl Digit Graph Lower Print Punct Space Upper XDigit all".split(" "))
      names.add(posix);
    for (String binary :
        ("Alnum Alpha Alphabetic Assigned Blank Cntrl Control Digit Graph Hex_Digit Ideographic Join_Control Letter "
                + "Lower Lowercase Noncharacter_Code_Point Print Punct Punctuation Space Titlecase Upper Uppercase "
                + "White_Space Word XDigit")
            .split(" ")) names.add("Is" + binary);
    for (Method method : Character.class.getMethods())
      if (Modifier.isStatic(method.getModifiers()) && method.getName().startsWith("is"))
        names.add("java" + method.getName().substring(2));

    Map<String, Object> sets = new LinkedHashMap<>();
    Map<String, String> firstWithSet = new HashMap<>();
    names.stream().sorted().forEach(name -> {
      try {
        String set = set(matches("\\p{" + name + "}"));
        String twin = firstWithSet.putIfAbsent(set, name);
        sets.put(name, twin == null ? set : "=" + twin);
      } catch (PatternSyntaxException unknown) {
        // not a name that this Java takes
      }
    });
    return sets;
  }

  /** By all names of a script, joined with "|": its set. */
  static Map<String, Object> scripts() {
    Map<Character.UnicodeScript, Set<String>> names = new LinkedHashMap<>();
    for (Character.UnicodeScript script : Character.UnicodeScript.values())
      names.put(script, new LinkedHashSet<>(List.of(script.name())));
    char[] code = new char[4];
    for (int number = 0; number < 26 * 26 * 26 * 26; number++) {
      for (int at = 3, rest = number; at >= 0; at--, rest /= 26) code[at] = (char) ('A' + rest % 26);
      try {
        names.get(Character.UnicodeScript.forName(new String(code))).add(new String(code));
      } catch (IllegalArgumentException unknown) {
        // no script has this code
      }
    }
    Map<String, Object> scripts = new LinkedHashMap<>();
    names.forEach(
        (script, known) ->
            scripts.put(
                String.join("|", known), set(codePoint -> Character.UnicodeScript.of(codePoint) == script)));
    return scripts;
  }

  /** Official block names that cannot be guessed from the name of Java's constant. */
  static final String[] ODD_BLOCK_NAMES = {
    "GREEK_AND_COPTIC", "CYRILLIC_SUPPLEMENT", "COMBINING_DIACRITICAL_MARKS_FOR_SYMBOLS"
  };

  /** By all names of a block, joined with "|": its set. */
  static Map<String, Object> blocks() {
    Map<String, Object> blocks = new LinkedHashMap<>();
    for (Field field : Character.UnicodeBlock.class.getFields()) {
      Character.UnicodeBlock block;
      try {
        block = (Character.UnicodeBlock) field.get(null);
      } catch (IllegalAccessException impossible) {
        throw new IllegalStateException(impossible);
      }
      List<String> candidates = new ArrayList<>(spellings(block.toString()));
      for (String odd : ODD_BLOCK_NAMES) candidates.addAll(spellings(odd));
      Set<String> names = new LinkedHashSet<>();
      for (String candidate : candidates) {
        try {
          if (Character.UnicodeBlock.forName(candidate) == block) names.add(candidate);
        } catch (IllegalArgumentException unknown) {
          // not a spelling that this Java takes
        }
      }
      blocks.put(String.join("|", names), set(codePoint -> Character.UnicodeBlock.of(codePoint) == block));
    }
    return blocks;
  }

  /** The constant's name with each underscore kept, or turned into a blank, a hyphen or nothing. */
  static List<String> spellings(String constant) {
    List<String> spellings = new ArrayList<>(List.of(""));
    for (String word : constant.split("_")) {
      List<String> longer = new ArrayList<>();
      for (String start : spellings)
        if (start.isEmpty()) longer.add(word);
        else for (String joint : new String[] {"_", " ", "-", ""}) longer.add(start + joint + word);
      spellings = longer;
    }
    return spellings;
  }

  /** One code point of each class that `\X` knows; the engine itself joins CR with LF. */
  static final Map<String, Integer> GRAPHEME_EXAMPLES = new LinkedHashMap<>();

  static {
    GRAPHEME_EXAMPLES.put("control", 1);
    GRAPHEME_EXAMPLES.put("extend", 0x308);
    GRAPHEME_EXAMPLES.put("joiner", 0x200d);
    GRAPHEME_EXAMPLES.put("prepend", 0x600);
    GRAPHEME_EXAMPLES.put("regionalIndicator", 0x1f1e6);
    GRAPHEME_EXAMPLES.put("pictograph", 0x1f600);
    GRAPHEME_EXAMPLES.put("hangulL", 0x1100);
    GRAPHEME_EXAMPLES.put("hangulV", 0x1161);
    GRAPHEME_EXAMPLES.put("hangulT", 0x11a8);
    GRAPHEME_EXAMPLES.put("hangulLV", 0xac00);
    GRAPHEME_EXAMPLES.put("hangulLVT", 0xac01);
  }

  /** A code point is of the class whose example joins the same neighbours; most are of none. */
  static Map<String, Object> graphemeClasses() {
    Matcher cluster = Pattern.compile("\\X").matcher("");
    String[] joints = new String[CODE_POINTS];
    for (int codePoint = 0; codePoint < CODE_POINTS; codePoint++) joints[codePoint] = joints(codePoint, cluster);
    Map<String, Object> classes = new LinkedHashMap<>();
    GRAPHEME_EXAMPLES.forEach(
        (name, example) -> classes.put(name, set(codePoint -> joints[codePoint].equals(joints[example]))));
    return classes;
  }

  /** Which examples the code point forms one cluster with, as a text of 0 and 1. */
  static String joints(int codePoint, Matcher cluster) {
    StringBuilder joints = new StringBuilder();
    for (int example : GRAPHEME_EXAMPLES.values()) {
      int[][] texts = {
        {example, codePoint}, {codePoint, example}, {0x1f600, codePoint, example}, {0x1f600, 0x200d, codePoint}
      };
      for (int[] text : texts) {
        String whole = new String(text, 0, text.length);
        joints.append(cluster.reset(whole).lookingAt() && cluster.end() == whole.length() ? 1 : 0);
      }
    }
    return joints.toString();
  }

  static IntPredicate matches(String pattern) {
    Matcher matcher = Pattern.compile(pattern).matcher("");
    return codePoint -> matcher.reset(Character.toString(codePoint)).matches();
  }

  static String set(IntPredicate contains) {
    StringBuilder runs = new StringBuilder();
    int start = 0;
    boolean inside = false;
    for (int codePoint = 0; codePoint < CODE_POINTS; codePoint++) {
      if (contains.test(codePoint) == inside) continue;
      runs.append(runs.length() == 0 ? "" : " ").append(Integer.toString(codePoint - start, 36));
      start = codePoint;
      inside = !inside;
    }
    if (inside) runs.append(' ').append(Integer.toString(CODE_POINTS - start, 36));
    return runs.toString();
  }

  /** Code points that the mapping changes: "gap from the previous run,length of the run,difference". */
  static String mapping(IntUnaryOperator map) {
    StringBuilder runs = new StringBuilder();
    int end = 0;
    for (int codePoint = 0; codePoint < CODE_POINTS; codePoint++) {
      int difference = map.applyAsInt(codePoint) - codePoint;
      if (difference == 0) continue;
      int start = codePoint;
      while (map.applyAsInt(codePoint + 1) - (codePoint + 1) == difference) codePoint++;
      runs.append(runs.length() == 0 ? "" : " ").append(Integer.toString(start - end, 36));
      runs.append(',').append(Integer.toString(codePoint + 1 - start, 36));
      runs.append(',').append(Integer.toString(difference, 36));
      end = codePoint + 1;
    }
    return runs.toString();
  }

  /**
   * The names for `\N{…}`, in order of their code points. A name is cut behind each blank and hyphen;
   * the pieces stand in a list, the most frequent first, and a name is the texts of its pieces' numbers.
   */
  static Map<String, Object> names() {
    String[] names = new String[CODE_POINTS];
    Map<String, Integer> counts = new HashMap<>();
    for (int codePoint = 0; codePoint < CODE_POINTS; codePoint++) {
      String name = Character.getName(codePoint);
      Character.UnicodeBlock block = Character.UnicodeBlock.of(codePoint);
      String hex = Integer.toHexString(codePoint).toUpperCase(Locale.ROOT);
      // Java makes these names from the block's name; so does the engine.
      if (name == null || block != null && name.equals(block.toString().replace('_', ' ') + " " + hex)) continue;
      names[codePoint] = name.endsWith("-" + hex) ? name.substring(0, name.length() - hex.length()) + "#" : name;
      for (String piece : pieces(names[codePoint])) counts.merge(piece, 1, Integer::sum);
    }
    List<String> pieces = new ArrayList<>(counts.keySet());
    pieces.sort(Comparator.comparing((String piece) -> -counts.get(piece)).thenComparing(piece -> piece));
    Map<String, Integer> numbers = new HashMap<>();
    for (int number = 0; number < pieces.size(); number++) numbers.put(pieces.get(number), number);

    StringBuilder coded = new StringBuilder();
    int next = 0;
    for (int codePoint = 0; codePoint < CODE_POINTS; codePoint++) {
      if (names[codePoint] == null) continue;
      coded.append(coded.length() == 0 ? "" : " ");
      if (codePoint != next) coded.append('+').append(Integer.toString(codePoint - next, 36)).append(' ');
      for (String piece : pieces(names[codePoint])) coded.append(pieceCode(numbers.get(piece)));
      next = codePoint + 1;
    }
    Map<String, Object> table = new LinkedHashMap<>();
    table.put("pieces", String.join("|", pieces));
    table.put("names", coded.toString());
    return table;
  }

  static String[] pieces(String name) {
    return name.split("(?<=[ -])");
  }

  /** Printable ASCII without the blank, the plus sign, the quote and the backslash. */
  static final String DIGITS = digits();

  static String digits() {
    StringBuilder digits = new StringBuilder();
    for (char digit = '!'; digit <= '~'; digit++) if ("+\"\\".indexOf(digit) < 0) digits.append(digit);
    return digits.toString();
  }

  /** The first 40 digits stand alone; the others begin a code of three digits, or of two for the first few thousand. */
  static String pieceCode(int number) {
    int base = DIGITS.length();
    int single = 40;
    int pairs = (base - single - 4) * base;
    if (number < single) return "" + DIGITS.charAt(number);
    int rest = number - single;
    if (rest < pairs) return "" + DIGITS.charAt(single + rest / base) + DIGITS.charAt(rest % base);
    rest -= pairs;
    return ""
        + DIGITS.charAt(base - 4 + rest / (base * base))
        + DIGITS.charAt(rest / base % base)
        + DIGITS.charAt(rest % base);
  }

  static String json(Object value, int depth) {
    String indent = "\n" + "  ".repeat(depth + 1);
    if (value instanceof Map<?, ?> map) {
      List<String> fields = new ArrayList<>();
      map.forEach((key, field) -> fields.add(indent + "\"" + key + "\": " + json(field, depth + 1)));
      return "{" + String.join(",", fields) + "\n" + "  ".repeat(depth) + "}";
    }
    if (value instanceof List<?> list) {
      List<String> items = new ArrayList<>();
      for (Object item : list) items.add(indent + json(item, depth + 1));
      return "[" + String.join(",", items) + "\n" + "  ".repeat(depth) + "]";
    }
    return value instanceof Integer ? value.toString() : "\"" + value + "\"";
  }
}
