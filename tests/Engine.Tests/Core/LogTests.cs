/*
 * Checks that an error still reaches the listeners of the log when writing to the console throws.
 */
using System.Text;

namespace Engine.Tests;

public sealed class LogTests : WorldTest
{
    sealed class FullDisk : TextWriter
    {
        public override Encoding Encoding => Encoding.UTF8;

        /// <summary>
        /// TextWriter's other Write methods end up here unless overridden, so any text fails at its
        /// first character.
        /// </summary>
        public override void Write(char value) => throw new IOException("No space left on device");
    }

    /// <summary>Desktops send the console's lines to a file in the player's folder.</summary>
    [Fact]
    public void A_line_that_the_console_cannot_take_still_reaches_the_listeners()
    {
        ExpectError("the disk is full");
        var console = Console.Error;
        Console.SetError(new FullDisk());
        try
        {
            Log.Error("the disk is full");
        }
        finally
        {
            // Console.Error belongs to the whole process, so it must be put back even if Log.Error
            // throws.
            Console.SetError(console);
        }
        Assert.Single(Errors);
    }
}
