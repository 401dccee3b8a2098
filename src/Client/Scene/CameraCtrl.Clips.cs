using kq.res;

public partial class CameraCtrl
{
    CameraBehaviour? clip;

    /// <summary>Called when the running clip ends.</summary>
    Action? stateExit;

    /// <summary>Hands the camera to an animator from the interface's bundles. The call comes at its end, or at once when there is none.</summary>
    public void SetAnim(string bundleName, string ctrlName, Action? onEnd)
    {
        DropClip();
        stateExit = onEnd;
        if (
            animator != null
            && AssetLoader2.Instance?.loadUIObject(bundleName + ".vaskel", ctrlName, typeof(AnimatorController))
                is AnimatorController controller
        )
        {
            animator.Enabled = true;
            animator.Controller = controller;
            animator.SetBool("start", true);
            clip = animator.GetBehaviour<CameraBehaviour>();
        }
        if (clip != null)
            clip.stateExit = EndClip;
        else
            EndClip();
    }

    /// <summary>The opening flight into the main city is over.</summary>
    [LuaHidden]
    public void CameraAnimCallback()
    {
        dragable = true;
        if (cameraEffect != null)
            cameraEffect.initEnd = false;
        Messenger.Broadcast(UILayerEvent.UPDATE_MAIN_BUILD_NAME_STATE, true);
        Messenger.Broadcast(UILayerEvent.GUIDE_MAINUI_LOADED);
    }

    public void StartImgFade() => cameraEffect?.StartImgFade();

    /// <summary>Something else takes the camera: whoever waited for the clip's end is not called.</summary>
    void DropClip()
    {
        stateExit = null;
        EndClip();
    }

    /// <summary>The camera is free again.</summary>
    void EndClip()
    {
        if (clip != null)
            clip.stateExit = null;
        clip = null;
        if (animator != null)
        {
            animator.Controller = null;
            animator.Enabled = false;
        }
        var end = stateExit;
        stateExit = null;
        end?.Invoke();
    }
}
