namespace kq.model;

public class BattleChapterData
{
    public List<CompainData> compains = [];

    public ChapterConfig? chapterConfig { get; set; }
}
