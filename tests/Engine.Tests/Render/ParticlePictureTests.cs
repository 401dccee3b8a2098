/*
 * Draws one motionless particle, tilted by 60 degrees, to tell a picture that faces the camera
 * from one that lies in its object's plane.
 */
namespace Engine.Tests;

public class ParticlePictureTests : PictureTest
{
    [Theory]
    [InlineData(false, 0.5f)]
    [InlineData(true, 0f)]
    public void A_flat_picture_turns_with_its_object_and_the_curve_gives_the_opacity(bool flat, float greenNearTheTop)
    {
        var camera = FlatCamera();
        var particles = new GameObject("ring").AddComponent<ParticleSystem>();
        particles.SharedMaterial = new Material(Shader.Find("Effect/Blend")) { MainTexture = Texture2D.White };
        particles.Shape = ParticleShape.Point;
        particles.Rate = 0;
        particles.Burst = 1;
        particles.StartSpeed = 0;
        particles.StartSize = 8;
        particles.StartColor = Green;
        // A constant 0.5, so the age of the particle does not matter and green over black gives
        // 0.5.
        particles.AlphaOverLife = Curve.Linear(0, 0.5f, 1, 0.5f);
        particles.Flat = flat;
        particles.Transform.EulerAngles = new(60, 0, 0);
        var shot = Draw();
        shot.Shows(new(0, 0.5f, 0), camera, 3.5f, 1.5f);
        // Facing the camera, the picture reaches y = 4 and covers this point; lying flat, it is
        // foreshortened to 4 * cos 60° = 2 and misses it.
        shot.Shows(new(0, greenNearTheTop, 0), camera, 0, 3);
    }
}
