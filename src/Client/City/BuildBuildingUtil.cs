/// <summary>
/// Answers that the camera is not being dragged, after calling NotBuilt.Log.
/// </summary>
public static class BuildBuildingUtil
{
    public static bool GetIsCameraDragging()
    {
        NotBuilt.Log();
        return false;
    }
}
