import type { ReactNode } from 'react';
import { TouchableOpacity, type ViewStyle } from 'react-native';
import { SwipeRow } from '../../components/list/SwipeRow';
import { t } from '../../core/texts/i18n';

interface Props {
  testID: string;
  style: ViewStyle;
  backgroundColor?: string;
  onPress?: () => void;
  onDelete: () => void;
  children: ReactNode;
}

/** Something on a bill that a press opens and a swipe deletes. */
export function BillEditorRow(props: Props) {
  const { testID, style, backgroundColor, onPress, onDelete, children } = props;
  return (
    <SwipeRow rightActions={[{ text: t('delete'), onPress: onDelete }]}>
      <TouchableOpacity
        style={[style, backgroundColor ? { backgroundColor } : null]}
        activeOpacity={0.7}
        accessibilityRole="button"
        disabled={!onPress}
        testID={testID}
        onPress={onPress}
      >
        {children}
      </TouchableOpacity>
    </SwipeRow>
  );
}
