/*
 * Names the stages of an effect; an unset field reads as LOADING, the zero value.
 */
namespace uiext;

enum EffectStatus
{
    LOADING,
    NORMAL,
    DELETED,
}
