/// <summary>One floating text.</summary>
public partial class PopTextNew : Component
{
    public void AddPopText(
        int _id,
        string _txt,
        int _scale,
        Vector3 _pos,
        Camera? _worldCam,
        Camera? _uiCam,
        bool _needChange,
        bool _playEffect,
        int _alignType,
        bool _numPlayEffect,
        bool _playAlpha,
        float _duration
    ) => NotBuilt.Log();
}
