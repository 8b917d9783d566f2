import java.io.BufferedReader;
import java.io.IOException;
import java.io.InputStreamReader;
import java.io.PrintStream;
import java.nio.charset.StandardCharsets;
import java.util.regex.Pattern;
import java.util.regex.PatternSyntaxException;

/**
 * Writes down which patterns of a list Java refuses, and why: the pattern, a tab, the message.
 *
 *     java java-recorder.java < ../patterns/java.txt > java.txt
 */
public class JavaRecorder {
  public static void main(String[] arguments) throws IOException {
    var patterns = new BufferedReader(new InputStreamReader(System.in, StandardCharsets.UTF_8));
    var refusals = new PrintStream(System.out, true, StandardCharsets.UTF_8);
    for (String pattern; (pattern = patterns.readLine()) != null; ) {
      if (pattern.isEmpty() || pattern.startsWith("//")) continue;
      try {
        Pattern.compile(pattern);
      } catch (PatternSyntaxException error) {
        refusals.println(pattern + "\t" + error.getDescription());
      }
    }
  }
}
