import { View } from 'react-native';
import { FuncIcon } from '../../components/icons/FuncIcon';
import { ActionTypeIcon } from './actionTypes';

/** The picture of a function; an empty place for one that isn't known. */
export function FunctionIcon({ type, size }: { type: string; size: number }) {
  const picture = ActionTypeIcon[type];
  if (!picture) return <View style={{ width: size, height: size }} />;
  return <FuncIcon {...picture} viewSize={size} showShadow={false} />;
}
