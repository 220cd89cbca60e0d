/*
 * Gives each function of a sticker its picture and the key of its label, looked up by type. Both
 * tables are built when the module loads and admit undefined in their types, so whoever looks up a
 * type must be ready to find nothing.
 */
import type { IconName } from '../../components/icons/IconFontSet';
import { GradientColors } from '../../components/theme/ThemeKit';
import type { TextKey } from '../../core/texts/i18n';
import { ALL_FUNC_TYPES, PasterType } from '../stickerFunctions';

/** The functions that the package knows. */
export const ActionType = PasterType;

interface Picture {
  name: IconName;
  backgroundColor: (typeof GradientColors)[keyof typeof GradientColors];
}

/**
 * These three are constants because the page after a binding compares pictures by identity to show
 * shared ones once. Writing one out again in the table would add a second tile with the same look.
 */
const chat: Picture = { name: 'denglu_weixin', backgroundColor: GradientColors.green };
const writing: Picture = { name: 'ui_edit', backgroundColor: GradientColors.purple };
const follow: Picture = { name: 'ic_user', backgroundColor: GradientColors.pink };

/** A picture for each function; those of a kind share one. */
export const ActionTypeIcon: { [type: string]: Picture | undefined } = {
  [ActionType.AddWechat]: chat,
  [ActionType.Moments]: { name: 'ic_photo', backgroundColor: GradientColors.green },
  [ActionType.FollowDouyin]: follow,
  [ActionType.BuyGroup]: {
    name: 'zengzhiyingyong-xianshizhekou',
    backgroundColor: GradientColors.blue,
  },
  [ActionType.FollowXhs]: follow,
  [ActionType.XhsNote]: writing,
  [ActionType.Wifi]: { name: 'yingyong-pengpengtie', backgroundColor: GradientColors.blue },
  [ActionType.ChannelsLike]: { name: 'ic_eye', backgroundColor: GradientColors.purple },
  [ActionType.ShowVip]: { name: 'ic_vip_card', backgroundColor: GradientColors.yellow },
  [ActionType.GetCoupons]: {
    name: 'youhuiquanfafang-xiaofeisongquan',
    backgroundColor: GradientColors.pink,
  },
  [ActionType.DianpingFav]: { name: 'ic_home', backgroundColor: GradientColors.blue },
  [ActionType.DianpingReview]: writing,
  [ActionType.SubscribeAccount]: { name: 'notice', backgroundColor: GradientColors.green },
  [ActionType.DouyinReview]: writing,
  [ActionType.FollowKuaishou]: follow,
};

/**
 * The key is made from the type: a type "abc" would get "sticker_abc". The const assertion keeps
 * that literal type instead of a plain string, so it can be checked against TextKey.
 */
export const ActionTypeLabels: { [type: string]: TextKey | undefined } = Object.fromEntries(
  ALL_FUNC_TYPES.map((type) => [type, `sticker_${type}` as const]),
);
