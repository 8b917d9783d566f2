// The native side of the benchmark. Arguments: pattern, text, how often the text is repeated, rounds.
// Prints the number of matches and the milliseconds of the quickest round.
using System;
using System.Diagnostics;
using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

static class Bench
{
    static void Main(string[] arguments)
    {
        var regex = new Regex(arguments[0]);
        var text = new StringBuilder().Insert(0, arguments[1], int.Parse(arguments[2])).ToString();
        var matches = 0;
        var best = double.MaxValue;
        for (var round = int.Parse(arguments[3]); round > 0; round--)
        {
            var watch = Stopwatch.StartNew();
            matches = 0;
            for (var match = regex.Match(text); match.Success; match = match.NextMatch()) matches++;
            best = Math.Min(best, watch.Elapsed.TotalMilliseconds);
        }
        Console.WriteLine(matches + " " + best.ToString(CultureInfo.InvariantCulture));
    }
}
