using System;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

[assembly: IgnoresAccessChecksTo("System.Text.RegularExpressions")]

namespace System.Runtime.CompilerServices
{
    /// <summary>The runtime knows this attribute by its name: the assembly may read the other one's fields.</summary>
    [AttributeUsage(AttributeTargets.Assembly)]
    internal sealed class IgnoresAccessChecksToAttribute : Attribute
    {
        public IgnoresAccessChecksToAttribute(string assembly) { }
    }
}

namespace Sievelab
{
    /// <summary>
    /// The groups of all matches, as lists of numbers. It reads them where a match keeps them, and a search uses
    /// one match again and again: their objects would take as long as the search itself.
    /// </summary>
    internal sealed class MatchTable
    {
        /// <summary>Stands for a position or a capture number that there is none of.</summary>
        private const int None = -1;

        /// <summary>The number of each group, in the order in which a match keeps them.</summary>
        private readonly int[] groups;

        private int[] matchStarts = new int[256];
        private int matchCount;
        private int[] positions = new int[1024];
        private int[] groupNumbers = new int[512];
        private int[] captureNumbers = new int[512];
        private int entryCount;
        private bool hasRepeatedGroups;

        public MatchTable(int[] groups)
        {
            this.groups = groups;
        }

        /// <summary>Every capture of a group is an entry of its own; a single one has no number.</summary>
        public void Add(Match match)
        {
            if (matchCount + 1 == matchStarts.Length) Array.Resize(ref matchStarts, 2 * matchStarts.Length);
            matchStarts[matchCount++] = entryCount;

            for (var index = 0; index < groups.Length; index++)
            {
                var count = match._matchcount[index];
                // For each capture its start and its length.
                var captures = match._matches[index];
                if (count == 0) AddEntry(groups[index], None, None, None);
                else if (count == 1) AddEntry(groups[index], captures[0], captures[0] + captures[1], None);
                else
                {
                    hasRepeatedGroups = true;
                    for (var capture = 0; capture < count; capture++)
                    {
                        var start = captures[2 * capture];
                        AddEntry(groups[index], start, start + captures[2 * capture + 1], capture);
                    }
                }
            }
        }

        /// <summary>All lists behind each other, with their lengths in front.</summary>
        public int[] Pack(int[] namedGroups)
        {
            matchStarts[matchCount] = entryCount;
            var lists = new[] { positions, matchStarts, groupNumbers, captureNumbers, namedGroups };
            var lengths = new[]
            {
                2 * entryCount, matchCount + 1, entryCount, hasRepeatedGroups ? entryCount : 0, namedGroups.Length,
            };
            var end = lengths.Length;
            foreach (var length in lengths) end += length;

            var packed = new int[end];
            lengths.CopyTo(packed, 0);
            end = lengths.Length;
            for (var index = 0; index < lists.Length; index++)
            {
                Array.Copy(lists[index], 0, packed, end, lengths[index]);
                end += lengths[index];
            }
            return packed;
        }

        private void AddEntry(int group, int start, int end, int captureNumber)
        {
            if (entryCount == groupNumbers.Length)
            {
                Array.Resize(ref positions, 4 * entryCount);
                Array.Resize(ref groupNumbers, 2 * entryCount);
                Array.Resize(ref captureNumbers, 2 * entryCount);
            }
            positions[2 * entryCount] = start;
            positions[2 * entryCount + 1] = end;
            groupNumbers[entryCount] = group;
            captureNumbers[entryCount] = captureNumber;
            entryCount++;
        }
    }
}
