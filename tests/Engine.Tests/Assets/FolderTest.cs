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
}
