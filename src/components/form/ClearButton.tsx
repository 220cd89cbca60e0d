import type { StyleProp, ViewStyle } from 'react-native';
import { View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { CloseIcon } from './CloseIcon';
import { keepFocus } from './keepFocus';
import { Touchable } from './Touchable';

interface Props {
  size?: number;
  style?: StyleProp<ViewStyle>;
  onPress: () => void;
}

/** Empties the field that it stands in. The Tab key passes it by: it goes with the cursor. */
export function ClearButton({ size = 18, style, onPress }: Props) {
  return (
    <View {...keepFocus}>
      <Touchable
        focusable={false}
        style={style}
        hitSlop={10}
        accessibilityRole="button"
        accessibilityLabel={t('clear')}
        onPress={onPress}
      >
        <CloseIcon size={size} />
      </Touchable>
    </View>
  );
}
