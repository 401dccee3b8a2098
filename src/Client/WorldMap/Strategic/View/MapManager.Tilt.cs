// The switch of the gyroscope tilt. The view only keeps the tilt's state for the scripts, and is not moved by it.
public partial class MapManager
{
    /// <summary>Seconds that the player gets to settle before the device's attitude counts as level.</summary>
    const float TiltSettleTime = 3;

    public float offsetMax = 1;
    public bool open;

    /// <summary>The gravity that counts as level.</summary>
    public Vector3 offSet;
    public Vector3 nowVector;

    TaskHandle? tiltOpening;

    /// <summary>Switches the tilt on; does nothing on a device without a gyroscope.</summary>
    public void Open()
    {
        if (!Input.Gyro.Supported)
            return;
        Input.Gyro.Enabled = true;
        StopTask(tiltOpening);
        tiltOpening = StartTask(OpenTilt());
    }

    public void Close()
    {
        StopTask(tiltOpening);
        nowVector = Vector3.Zero;
        offSet = Vector3.Zero;
        open = false;
    }

    IEnumerator OpenTilt()
    {
        yield return Wait.Seconds(TiltSettleTime);
        offSet = Input.Gyro.Gravity;
        nowVector = Vector3.Zero;
        open = true;
    }
}
