import java.util.regex.Matcher;
import java.util.regex.Pattern;

/**
 * The native side of the benchmark. Arguments: pattern, text, how often the text is repeated, rounds. Prints
 * the number of matches and the milliseconds of the quickest round.
 */
class Bench {
  /** Until then the machine has compiled what runs often. */
  static final int ROUNDS_TO_WARM_UP = 50;

  public static void main(String[] arguments) {
    Pattern pattern = Pattern.compile(arguments[0]);
    String text = arguments[1].repeat(Integer.parseInt(arguments[2]));
    int rounds = ROUNDS_TO_WARM_UP + Integer.parseInt(arguments[3]);
    int matches = 0;
    long best = Long.MAX_VALUE;
    for (int round = 0; round < rounds; round++) {
      long start = System.nanoTime();
      matches = 0;
      for (Matcher matcher = pattern.matcher(text); matcher.find(); ) matches++;
      best = Math.min(best, System.nanoTime() - start);
    }
    System.out.println(matches + " " + best / 1e6);
  }
}
