public partial class UICameraEffect : Component;
