/*
 * Counts users and notes the time when the last one leaves, so idleTime is a point in time, not a
 * duration.
 */
namespace kq.pool;

public abstract class BaseRefObject : IRefObject
{
    float idleTm;
    int refCnt;

    public float idleTime => idleTm;
    public int refCount => refCnt;

    public abstract void Dispose();

    public virtual void addref()
    {
        idleTm = 0;
        refCnt++;
    }

    public virtual void release()
    {
        // The test reads the old count, so only the step from 1 to 0 sets the time.
        if (refCnt-- == 1)
            idleTm = Time.Now;
    }
}
