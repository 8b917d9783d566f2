import java.io.BufferedReader;
import java.io.IOException;
import java.io.InputStreamReader;
import java.io.PrintStream;
import java.nio.charset.StandardCharsets;
import java.util.regex.Matcher;
import java.util.regex.Pattern;
import java.util.regex.PatternSyntaxException;

/**
 * Runs cases through the real Java. Each line of the standard input is one case: flag bits, pattern,
 * text and replacement, separated by tabs, with backslashes and everything but printable ASCII written
 * as `\\uXXXX`. Each case answers with one line of JSON.
 */
public class Recorder {
  public static void main(String[] arguments) throws IOException {
    BufferedReader cases = new BufferedReader(new InputStreamReader(System.in, StandardCharsets.US_ASCII));
    PrintStream results = new PrintStream(System.out, false, StandardCharsets.US_ASCII);
    for (String line = cases.readLine(); line != null; line = cases.readLine()) {
      String[] fields = line.split("\t", -1);
      results.println(run(Integer.parseInt(fields[0]), read(fields[1]), read(fields[2]), read(fields[3])));
    }
    results.flush();
  }

  static String run(int flags, String regex, String text, String replacement) {
    Pattern pattern;
    try {
      pattern = Pattern.compile(regex, flags);
    } catch (PatternSyntaxException error) {
      return "{\"error\":[" + json(error.getDescription()) + "," + error.getIndex() + "]}";
    } catch (RuntimeException error) {
      return "{\"compileThrows\":" + json(error.getMessage()) + "}";
    }
    try {
      StringBuilder offsets = new StringBuilder();
      Matcher matcher = pattern.matcher(text);
      while (matcher.find()) {
        for (int group = 0; group <= matcher.groupCount(); group++) {
          offsets.append(offsets.length() == 0 ? "" : ",");
          offsets.append(matcher.start(group)).append(',').append(matcher.end(group));
        }
      }
      return "{\"offsets\":[" + offsets + "]," + replace(pattern, text, replacement) + "}";
    } catch (StackOverflowError error) {
      return "{\"stackOverflow\":true}";
    } catch (RuntimeException error) {
      return "{\"matchThrows\":" + json(String.valueOf(error.getMessage())) + "}";
    }
  }

  static String replace(Pattern pattern, String text, String replacement) {
    try {
      String first = pattern.matcher(text).replaceFirst(replacement);
      return "\"all\":" + json(pattern.matcher(text).replaceAll(replacement)) + ",\"first\":" + json(first);
    } catch (IllegalArgumentException | IndexOutOfBoundsException error) {
      return "\"replaceThrows\":" + json(error.getMessage());
    }
  }

  static String read(String field) {
    StringBuilder text = new StringBuilder();
    for (int index = 0; index < field.length(); index++) {
      if (field.charAt(index) != '\\') {
        text.append(field.charAt(index));
        continue;
      }
      text.append((char) Integer.parseInt(field.substring(index + 2, index + 6), 16));
      index += 5;
    }
    return text.toString();
  }

  static String json(String text) {
    StringBuilder quoted = new StringBuilder("\"");
    for (char unit : text.toCharArray()) {
      if (unit >= ' ' && unit <= '~' && unit != '"' && unit != '\\') quoted.append(unit);
      else quoted.append(String.format("\\u%04x", (int) unit));
    }
    return quoted.append('"').toString();
  }
}
