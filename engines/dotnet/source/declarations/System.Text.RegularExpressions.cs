// What is used of the runtime's assembly of this name, to compile against; never run.
namespace System.Text.RegularExpressions
{
    public enum RegexOptions { None }

    public delegate string MatchEvaluator(Match match);

    // Internal to the real assembly, as is the method of Regex that takes them; see MatchTable.
    public enum RegexRunnerMode { ExistenceRequired, BoundsRequired, FullMatchRequired }

    public delegate bool MatchCallback<TState>(ref TState state, Match match);

    public class Regex
    {
        public Regex(string pattern, RegexOptions options) { }
        public RegexOptions Options => default(RegexOptions);
        public bool RightToLeft => false;
        public Match Match(string input) => null;
        public void RunAllMatchesWithCallback<TState>(
            string input, int startat, ref TState state, MatchCallback<TState> callback, RegexRunnerMode mode,
            bool reuseMatchObject) { }
        public string Replace(string input, MatchEvaluator evaluator, int count) => null;
        public string[] GetGroupNames() => null;
        public int[] GetGroupNumbers() => null;
        public int GroupNumberFromName(string name) => 0;
    }

    public class Group
    {
        public bool Success => false;
    }

    public class Match : Group
    {
        // Private to the real assembly, too.
        public int[] _matchcount;
        public int[][] _matches;

        public Match NextMatch() => null;
        public string Result(string replacement) => null;
    }
}
