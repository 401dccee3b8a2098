public partial class UIEffectTarget : Component;
