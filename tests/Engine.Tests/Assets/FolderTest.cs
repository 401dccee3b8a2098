namespace Engine.Tests;

/// <summary>A base for tests that each need a temporary folder of their own.</summary>
public abstract class FolderTest : WorldTest
{
    protected readonly string Folder = Directory.CreateTempSubdirectory("engine-tests").FullName;

    public override void Dispose()
    {
        try
        {
            base.Dispose();
        }
        finally
        {
            Directory.Delete(Folder, true);
        }
    }

    protected static void StepUntil(Func<bool> done)
    {
        for (int i = 0; i < 2000 && !done(); i++)
        {
            World.Step(0.01f);
            Thread.Sleep(1);
        }
        Assert.True(done(), "nothing came");
    }
}
