public partial class TouchPos : Component;
