using System;
using System.Collections.Generic;
using System.Text;
using System.Text.RegularExpressions;

namespace Sievelab
{
    /// <summary>What the pages' workers call.</summary>
    public static partial class Helpers
    {
        private static Regex latest;
        private static string latestPattern;
        private static int replacementCount;

        /// <summary>
        /// Finds all matches or the first one. The answer begins with the lengths of its five sections:
        /// positions, first entry of each match, group numbers, capture numbers, numbers of named groups.
        /// </summary>
        public static int[] RegexMatches(string pattern, string input, int options, bool isGlobal)
        {
            var regex = GetRegex(pattern, options);
            var table = new MatchTable(regex.GetGroupNumbers());
            MatchCallback<MatchTable> add = (ref MatchTable matches, Match match) =>
            {
                matches.Add(match);
                return isGlobal;
            };
            var start = regex.RightToLeft ? input.Length : 0;
            regex.RunAllMatchesWithCallback(input, start, ref table, add, RegexRunnerMode.FullMatchRequired, true);
            return table.Pack(Array.ConvertAll(RegexGroupNames(), regex.GroupNumberFromName));
        }

        /// <summary>The names in the latest pattern; a group without one has its number for a name.</summary>
        public static string[] RegexGroupNames()
        {
            return Array.FindAll(
                latest.GetGroupNames(), name => name != latest.GroupNumberFromName(name).ToString());
        }

        public static string RegexReplace(
            string pattern, string input, string replacement, int options, bool isGlobal)
        {
            replacementCount = 0;
            MatchEvaluator expand = match =>
            {
                replacementCount++;
                return match.Result(replacement);
            };
            return GetRegex(pattern, options).Replace(input, expand, isGlobal ? -1 : 1);
        }

        /// <summary>The expanded replacements alone, joined.</summary>
        public static string RegexListReplace(
            string pattern, string input, string replacement, int options, bool isGlobal)
        {
            replacementCount = 0;
            var list = new StringBuilder();
            var regex = GetRegex(pattern, options);
            for (var match = regex.Match(input); match.Success; match = match.NextMatch())
            {
                replacementCount++;
                list.Append(match.Result(replacement));
                if (!isGlobal) break;
            }
            return list.ToString();
        }

        /// <summary>How many replacements the latest call made.</summary>
        public static int RegexReplacementCount() => replacementCount;

        private static Regex GetRegex(string pattern, int options)
        {
            if (latestPattern != pattern || (int)latest.Options != options)
            {
                latest = new Regex(pattern, (RegexOptions)options);
                latestPattern = pattern;
            }
            return latest;
        }
    }
}
