public partial class UICamera : Component;
