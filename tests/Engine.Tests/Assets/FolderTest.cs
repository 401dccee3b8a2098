namespace Engine.Tests;

/// <summary>A base for tests that each need a temporary folder of their own.</summary>
public abstract class FolderTest : WorldTest
{
    protected readonly string Folder = Directory.CreateTempSubdirectory("engine-tests").FullName;
    readonly string home = Folders.Persistent;

    public override void Dispose()
    {
        try
        {
            base.Dispose();
        }
        finally
        {
            Folders.Persistent = home;
            Directory.Delete(Folder, true);
        }
    }
}
