using kq.res;

public partial class CameraCtrl
{
    CameraBehaviour? clip;

    /// <summary>Called when the running clip ends.</summary>
    Action? stateExit;

    /// <summary>
    /// Hands the camera to an animator from the interface's bundles. The callback runs at the clip's end, or at once without a clip.
    /// </summary>
    public void SetAnim(string bundleName, string ctrlName, Action? onEnd)
    {
        var controller =
            animator == null
                ? null
                : AssetLoader2.Instance?.loadUIObject(bundleName + ".vaskel", ctrlName, typeof(AnimatorController)) as AnimatorController;
        if (controller != null)
            EndMoves(tween => tween.Moves(Transform));
        EndClips();
        stateExit = onEnd;
        if (controller != null)
        {
            animator!.Enabled = true;
            animator.Controller = controller;
            animator.SetBool("start", true);
            clip = animator.GetBehaviour<CameraBehaviour>();
        }
        if (clip != null)
            clip.stateExit = EndClip;
        else
            EndClip();
    }

    /// <summary>Called when the opening flight into the main city is over.</summary>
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

    /// <summary>Ends the clip, and those that its end callbacks begin.</summary>
    void EndClips()
    {
        for (int ended = 0; ended < LONGEST_CHAIN && clip != null; ended++)
            CutClip();
        DropClip();
    }

    /// <summary>Ends the clip early, as if it had played to its end.</summary>
    void CutClip()
    {
        animator!.Show(clip!);
        EndClip();
    }

    /// <summary>Frees the camera from any animator, without an end callback.</summary>
    void DropClip()
    {
        stateExit = null;
        EndClip();
    }

    /// <summary>Frees the camera from the animator, and runs the end callback. The camera stays where the clip has brought it.</summary>
    void EndClip()
    {
        if (clip != null)
            clip.stateExit = null;
        clip = null;
        if (animator != null)
        {
            var place = Transform.LocalPosition;
            var turn = Transform.LocalRotation;
            float view = cam.FieldOfView;
            animator.Controller = null; // puts all back to where the clip began
            animator.Enabled = false;
            Transform.LocalPosition = place;
            Transform.LocalRotation = turn;
            cam.FieldOfView = view;
        }
        var end = stateExit;
        stateExit = null;
        CallEnd(end, "clip");
    }

    /// <summary>Tells scripts that a clip or move has ended. Their failure is logged, since whoever has ended it goes on.</summary>
    static void CallEnd(Action? end, string what)
    {
        try
        {
            end?.Invoke();
        }
        catch (Exception e)
        {
            Log.Exception(e, "the end callback of a camera " + what);
        }
    }
}
