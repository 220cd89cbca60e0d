import type { IconFontProps } from '../components/icons/IconFont';

/** The server's code when the account is in use on another device. */
export const LOGIN_LIMIT_ERROR_CODE = -610;

const icon = (name: IconFontProps['name']): IconFontProps => ({
  name,
  size: 24,
  viewSize: 40,
  circle: true,
  color: '#666666',
});

/** The ways to log in beside the form of the screen. */
export const LoginTypes = {
  WECHAT: { id: 'wechat', title: 'loginByWechat', icon: icon('denglu_weixin') },
  FACE_ID: { id: 'faceID', title: 'loginByFace', icon: icon('denglu_mianrong') },
  FINGER: { id: 'finger', title: 'loginByFingerprint', icon: icon('denglu_zhiwen') },
  ACCOUNT: { id: 'account', title: 'loginByAccount', icon: icon('denglu_zhanghaomima') },
  DEVICE: { id: 'device', title: 'loginByThisPhone', icon: icon('denglu_benjidenglu') },
} as const;

export type LoginOption = (typeof LoginTypes)[keyof typeof LoginTypes];
