/*
 * Numbers the changes to a buff from 1, so a default 0 matches no member.
 */
namespace kq.model;

public enum BuffDealType
{
    add = 1,
    update,
    delete,
}
