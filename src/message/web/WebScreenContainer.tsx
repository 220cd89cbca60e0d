import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useDuoDisplay } from '../../duo/useDuoDisplay';

/** A page made for a phone isn't stretched over a wide screen. */
export const shouldUseLandscapeWebCard = (isLandscape: boolean, isDuoDevice: boolean) =>
  isLandscape && !isDuoDevice;

interface Props {
  isPhonePage?: boolean;
  children: ReactNode;
}

/** The frame of a web page: the whole screen, or a card above the dimmed screen beneath. */
export function WebScreenContainer({ isPhonePage, children }: Props) {
  const { width, height } = useWindowDimensions();
  const { isDuoDevice } = useDuoDisplay();
  const isCard = shouldUseLandscapeWebCard(width > height, isDuoDevice && !isPhonePage);
  return <View style={[styles.frame, isCard && styles.card]}>{children}</View>;
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  card: {
    width: '100%',
    maxWidth: 414,
    alignSelf: 'center',
    marginVertical: 15,
    borderRadius: 14,
    overflow: 'hidden',
  },
});
