/*
 * Draws the title and two text buttons of a sheet. Cancel is handled here and goes back in the
 * navigation, so the header must stand inside a navigator. Confirm only calls onConfirm: whatever
 * follows a choice, closing included, is up to the caller.
 */
import { useNavigation } from '@react-navigation/native';
import { Text, View } from 'react-native';
import { ThrottleButton } from '../ThrottleButton';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from '../useTouchSticker';

/**
 * Adds 10 points of touch area on each side of the short texts.
 */
const SLOP = { top: 10, bottom: 10, left: 10, right: 10 };

interface Props {
  title: string;
  onConfirm: () => void;
}

/** The bar of a sheet in which something is chosen. */
export function SheetHeader({ title, onConfirm }: Props) {
  const navigation = useNavigation();
  const styles = useTouchStickerThemedStyle().shopSelection;
  const { cancelBtnTitle, confirmBtnTitle } = useTouchStickerConstant().common;
  return (
    <View style={styles.header}>
      <Text style={styles.title} numberOfLines={1}>
        {title}
      </Text>
      <ThrottleButton hitSlop={SLOP} onPress={() => navigation.goBack()}>
        <Text style={styles.cancel}>{cancelBtnTitle}</Text>
      </ThrottleButton>
      <ThrottleButton hitSlop={SLOP} onPress={onConfirm}>
        <Text style={styles.confirm}>{confirmBtnTitle}</Text>
      </ThrottleButton>
    </View>
  );
}
