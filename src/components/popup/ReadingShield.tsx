import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { HEADER_HEIGHT } from '../../duo/NavigationHeader';

/** Blocks touches on all but the back button of the page that begins at `pageLeft`. */
export function ReadingShield({ pageLeft }: { pageLeft: number }) {
  const { top = 0, left = 0 } = useContext(SafeAreaInsetsContext) ?? {};
  const height = top + HEADER_HEIGHT;
  return (
    <>
      <View style={[styles.part, { top: height, left: 0, right: 0, bottom: 0 }]} />
      <View style={[styles.part, { height, left: 0, width: pageLeft }]} />
      <View style={[styles.part, { height, left: pageLeft + left + HEADER_HEIGHT, right: 0 }]} />
    </>
  );
}

const styles = StyleSheet.create({ part: { position: 'absolute', top: 0 } });
