import java.io.BufferedReader;
import java.io.IOException;
import java.io.InputStreamReader;
import java.util.regex.Matcher;
import java.util.regex.Pattern;

/**
 * Finds all matches with the real Java. Each line of the standard input holds a pattern, a text and how
 * often the text is repeated, separated by tabs; each answers with the number of matches and the
 * milliseconds of the quickest round.
 */
public class Bench {
  static final int ROUNDS = 60;

  public static void main(String[] arguments) throws IOException {
    BufferedReader cases = new BufferedReader(new InputStreamReader(System.in));
    for (String line = cases.readLine(); line != null; line = cases.readLine()) {
      String[] fields = line.split("\t");
      Pattern pattern = Pattern.compile(fields[0], Pattern.MULTILINE);
      String text = (fields[1] + "\n").repeat(Integer.parseInt(fields[2]));
      int matches = 0;
      long best = Long.MAX_VALUE;
      for (int round = 0; round < ROUNDS; round++) {
        long start = System.nanoTime();
        matches = 0;
        for (Matcher matcher = pattern.matcher(text); matcher.find(); ) matches++;
        best = Math.min(best, System.nanoTime() - start);
      }
      System.out.println(matches + " " + best / 1e6);
    }
  }
}
