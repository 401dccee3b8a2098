/*
 * Checks a queue that gives out the lowest priority first and also finds entries by key. One test
 * runs random operations beside a plain dictionary as a model; the other pins down the order of
 * ties and the events about the front.
 */
using Xunit;

public class KeyedPriorityQueueTests
{
    [Fact]
    public void Gives_the_lowest_first_and_finds_entries_by_key()
    {
        var random = new Random(1);
        var queue = new KeyedPriorityQueue<int, string, int>();
        var model = new Dictionary<int, int>();
        for (int i = 0; i < 20_000; i++)
        {
            int key = random.Next(300);
            switch (random.Next(4))
            {
                case 0 or 1:
                    // With 300 keys, many calls meet a key already queued. The new entry must then
                    // replace the old one, or the counts would drift apart.
                    model[key] = random.Next(100);
                    queue.Enqueue(key, key + ":" + model[key], model[key]);
                    break;
                case 2:
                    Assert.Equal(model.Remove(key, out int priority) ? key + ":" + priority : null, queue.Remove(key));
                    break;
                case 3 when model.Count > 0:
                    string[] front = queue.Dequeue()!.Split(':');
                    // Several keys may share the lowest priority, so the priority is compared and
                    // the key only has to exist in the model.
                    Assert.Equal(model.Values.Min(), int.Parse(front[1]));
                    Assert.True(model.Remove(int.Parse(front[0])));
                    break;
            }
            Assert.Equal(model.Count, queue.Count);
        }
    }

    [Fact]
    public void Equal_priorities_have_a_fixed_order_and_the_front_is_reported()
    {
        var changes = new List<string>();
        var queue = new KeyedPriorityQueue<string, string, int>();
        queue.firstElementChanged += (_, e) => changes.Add($"{e.oldFirstElement}>{e.newFirstElement}");
        foreach (string key in (string[])["x", "y", "z"])
            queue.Enqueue(key, key, 7);

        Assert.Equal(["z", "x", "y", null], [queue.Dequeue(), queue.Dequeue(), queue.Dequeue(), queue.Dequeue()]);
        // Among equals a newcomer takes the front. A dequeue reports the next front without an old
        // one, and emptying the queue reports nothing.
        Assert.Equal([">x", "x>y", "y>z", ">x", ">y"], changes);
        Assert.Throws<ArgumentNullException>(() => queue.Enqueue(null!, "", 1));
    }
}
