import type { StyleProp, ViewStyle } from 'react-native';
import { AccountIconConfigs, type AccountIconType } from './AccountIcons';
import { IconFont } from './IconFont';

interface Props {
  iconType: AccountIconType;
  style?: StyleProp<ViewStyle>;
}

export function AccountIcon({ iconType, style }: Props) {
  return <IconFont {...AccountIconConfigs[iconType]} style={style} />;
}

export function BigAccountIcon({ iconType, style }: Props) {
  return <IconFont {...AccountIconConfigs[iconType]} size={24} viewSize={44} style={style} />;
}
