import type { Ref } from 'react';
import { TouchableOpacity, type TouchableOpacityProps, type View } from 'react-native';
import { HitArea } from '../../platform/HitArea';

/** Takes the place of `TouchableOpacity` where something small is pressed: its `hitSlop` holds in browsers too. */
export function Touchable({ children, ...props }: TouchableOpacityProps & { ref?: Ref<View> }) {
  return (
    <TouchableOpacity {...props}>
      <HitArea slop={props.hitSlop} />
      {children}
    </TouchableOpacity>
  );
}
