/// <summary>Counts what a download run has received. The workers count, and the main thread shows the figures.</summary>
sealed class DownloadProgress(long total)
{
    const int KB = 1024;
    const int MB = 1 << 20;

    /// <summary>The speed is measured anew after so many seconds.</summary>
    const float SAMPLE = 3;

    long received;
    long fileLength;
    long fileReceived;
    long lastAnswer;
    float lastReceived;
    float lastTime;
    float lastRate;

    public float Part => total < 1 ? 1 : Math.Min(Interlocked.Read(ref received) / (float)total, 1);

    /// <summary>The part of the file that a worker has begun last.</summary>
    public float FilePart
    {
        get
        {
            long length = Interlocked.Read(ref fileLength);
            return length < 1 ? 1 : Math.Min(Interlocked.Read(ref fileReceived) / (float)length, 1);
        }
    }

    public string Text
    {
        get
        {
            long amount = Math.Min(Interlocked.Read(ref received), total);
            return total <= MB
                ? string.Format("{0:0.##}KB/{1:0.##}KB", amount / (float)KB, total / (float)KB)
                : string.Format("{0:0.##}MB/{1:0.##}MB", amount / (float)MB, total / (float)MB);
        }
    }

    /// <summary>Returns the download speed in KB a second. Main thread.</summary>
    public float MeasureRate()
    {
        float now = Time.UnscaledNow;
        float down = Interlocked.Read(ref received);
        if (lastTime <= 0)
        {
            LoggerHelper.Debug($" get byterate begin:{now}");
            lastReceived = down;
            lastTime = now;
            return 0;
        }
        float elapsed = now - lastTime;
        if ((elapsed <= SAMPLE && lastRate > 0) || elapsed <= 0)
            return lastRate;
        lastRate = (down - lastReceived) / elapsed / KB;
        if (elapsed > SAMPLE)
        {
            LoggerHelper.Debug($" get byterate change:{now}");
            lastReceived = down;
            lastTime = now;
        }
        return lastRate;
    }

    /// <summary>When any worker has heard from a server last, as <see cref="Environment.TickCount64"/>.</summary>
    public long LastAnswer => Interlocked.Read(ref lastAnswer);

    public void Hear() => Interlocked.Exchange(ref lastAnswer, Environment.TickCount64);

    public void BeginFile(int length)
    {
        Interlocked.Exchange(ref fileLength, length);
        Interlocked.Exchange(ref fileReceived, 0);
    }

    public void Receive(int bytes)
    {
        Hear();
        Interlocked.Add(ref fileReceived, bytes);
        Interlocked.Add(ref received, bytes);
    }

    /// <summary>Counts a file with <paramref name="length"/> bytes in place of those that came: its listed length, or none after a failure.</summary>
    public void EndFile(long length, long came) => Interlocked.Add(ref received, length - came);
}
