namespace kq.model;

/// <summary>A chapter with its campaigns. Nothing here uses it; the scripts keep the data of their panels.</summary>
public class BattleChapterData
{
    public List<CompainData> compains = [];

    public ChapterConfig? chapterConfig { get; set; }
}
