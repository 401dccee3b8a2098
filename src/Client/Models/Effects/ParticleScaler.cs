/// <summary>Scales its object, and with it the particles, when it starts.</summary>
[Authored]
public partial class ParticleScaler : Component
{
    public float particleScale = 1;
    public bool alsoScaleGameobject = true;

    protected override void OnStart()
    {
        if (alsoScaleGameobject)
            Transform.LocalScale = new Vector3(particleScale);
    }
}
