import type { ComponentProps, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { DuoBillSceneEditorBridge } from '../../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';

interface Props extends ComponentProps<typeof DuoBillSceneEditorBridge> {
  header: ReactNode;
  children: ReactNode;
}

/** The page on which a bill is made, with its goods beside it where a window has room for two pages. */
export function BillEditorPage({ header, children, ...bridge }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.page}>
      <DuoBillSceneEditorBridge {...bridge} />
      {header}
      <DuoContentSafeAreaView style={styles.page}>{children}</DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
