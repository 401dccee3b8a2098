/*
 * Holds WordFilter to a plain substring search over 200 random dictionaries and texts, then checks
 * masking and marking on fixed words. The random test adds words one at a time and compares three
 * search modes with matches found by brute force. The seed is fixed, so a failing round comes back
 * on the next run.
 */
using kq.game.wordfilter;
using Xunit;

public sealed class WordFilterTests : GameTest
{
    [Fact]
    public void All_modes_agree_with_a_plain_search_also_after_compactions()
    {
        var random = new Random(5);
        for (int round = 0; round < 200; round++)
        {
            // Two to eleven characters from the whole UTF-16 range; with so few, random words
            // repeat and turn up in the text.
            char[] alphabet = [.. Enumerable.Range(0, random.Next(2, 12)).Select(_ => (char)random.Next(char.MaxValue + 1))];
            string Some(int longest) => new(random.GetItems(alphabet, random.Next(longest + 1)));
            var dictionary = new WordFilterCfg { sebufsize = 4 };
            dictionary.seinfo.Add(WordFilter.InitSufentry(1, WordFilter.DM_DENTRY_FIRST));
            var filter = new WordFilter();
            filter.loadCfg(dictionary);
            HashSet<string> words = [];
            for (int i = random.Next(30); i > 0; i--)
            {
                string word = Some(4);
                // AddLemma answers 1 for a new word and 0 for an empty or repeated one.
                Assert.Equal(word != "" && words.Add(word) ? 1 : 0, filter.AddLemma(word, 0));
            }

            string text = Some(40);
            var all = (
                from start in Enumerable.Range(0, text.Length)
                from length in Enumerable.Range(1, text.Length - start)
                where words.Contains(text.Substring(start, length))
                select (start, length)
            ).ToList();
            // The longest word at a start is taken and the search goes on behind it: with ab, abc
            // and cd, the text abcd gives abc alone. Last() is the longest because the lengths
            // were listed in rising order.
            var longest = new List<(int start, int length)>();
            foreach (var here in all.GroupBy(match => match.start))
                if (longest.Count == 0 || here.Key >= longest[^1].start + longest[^1].length)
                    longest.Add(here.Last());

            IEnumerable<(int, int)> Found(int mode) => filter.Search(text, mode).Select(match => (match.poff, match.len));
            Assert.Equal(longest, Found(WordFilter.DM_OUT_FMM));
            Assert.Equal(all, Found(WordFilter.DM_OUT_ALL));
            Assert.Equal(all.Take(1), Found(WordFilter.DM_OUT_CONTAIN));
        }
    }

    [Fact]
    public void Words_are_masked_or_marked_and_without_a_dictionary_nothing_is()
    {
        var filter = new WordFilter();
        Assert.Equal(
            (false, "ab", "ab", false),
            (filter.replaceToRed("ab", out string same), same, filter.replace("ab"), filter.contain("ab"))
        );
        filter.LoadDict(["ab", "abc", "z"]);
        // At the same start abc wins over ab, and the mask has one star per character.
        Assert.Equal("x***d **", filter.replace("xabcd ab"));
        Assert.Equal((true, "y<font color='#ff0000'>z</font>y"), (filter.replaceToRed("yzy", out string marked), marked));
    }
}
