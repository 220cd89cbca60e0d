/// <reference types="expo/types/metro-require" />
import './fillStores';
import { type ComponentType, useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { KeyboardProvider } from 'react-native-keyboard-controller';
import { SafeAreaProvider, SafeAreaView } from 'react-native-safe-area-context';
import { FlashNoticeHost } from '../components/popup/FlashNotice';
import {
  setPreferences,
  type Theme,
  type ThemePreference,
  ThemeProvider,
  useTheme,
  withPropsStyles,
} from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { GestureRoot } from '../platform/gestureRoot';
import { OverlayHost } from '../platform/overlay';

/**
 * With 'lazy' the context returns a promise for a module, so an entry's code loads only when it is
 * asked for. The false leaves out subfolders.
 */
const files = require.context('./entries', false, /\.tsx$/, 'lazy');
/**
 * A key such as './popups.tsx' loses its first two and last four characters and becomes 'popups'.
 */
const names = files.keys().map((file) => file.slice(2, -'.tsx'.length));

/**
 * Read once, when the module loads. Where there is no globalThis.location the parameters are
 * simply empty.
 */
const address = new URLSearchParams(globalThis.location?.search);

/**
 * Shows the shared components in their states. The address "?gallery=popups&theme=dark" opens the
 * entry `entries/popups.tsx`, whose default export is a component.
 */
export function Gallery() {
  // Uses || and not ??, so that an empty "?gallery=" also falls back to the first entry.
  const [name, setName] = useState(address.get('gallery') || names[0]);
  // Runs once after the first render, so a later press on the light/dark button is not overruled
  // by the address.
  useEffect(() => {
    setPreferences((address.get('theme') as ThemePreference | null) ?? 'light');
  }, []);

  return (
    <GestureRoot style={StyleSheet.absoluteFill}>
      <SafeAreaProvider>
        <KeyboardProvider>
          <ThemeProvider>
            <Page name={name} onSelect={setName} />
            <OverlayHost />
            <FlashNoticeHost />
          </ThemeProvider>
        </KeyboardProvider>
      </SafeAreaProvider>
    </GestureRoot>
  );
}

/**
 * Gallery holds the name; a press on a tab only reports it through onSelect. The new name then
 * comes back as a prop and starts the load.
 */
function Page({ name, onSelect }: { name: string; onSelect: (name: string) => void }) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  // Undefined until the first module has arrived, so at first only the bar shows. While another
  // entry loads, the previous one stays on the page.
  const [Entry, setEntry] = useState<ComponentType>();

  useEffect(() => {
    files(`./${name}.tsx`).then((file: { default: ComponentType }) => {
      // A state setter calls any function it is given, and a component is a function. The wrapping
      // arrow makes React store the component instead of calling it.
      setEntry(() => file.default);
    });
  }, [name]);

  return (
    <SafeAreaView style={styles.page}>
      <View style={styles.bar}>
        <ScrollView horizontal showsHorizontalScrollIndicator={false}>
          {names.map((other) => (
            <Pressable key={other} style={styles.tab} onPress={() => onSelect(other)}>
              <Text style={[styles.tabText, other === name && styles.chosen]}>{other}</Text>
            </Pressable>
          ))}
        </ScrollView>
        <Pressable
          style={styles.tab}
          onPress={() => setPreferences(theme.isDark ? 'light' : 'dark')}
        >
          <Text style={styles.tabText}>{theme.isDark ? 'light' : 'dark'}</Text>
        </Pressable>
      </View>
      {Entry && <Entry />}
    </SafeAreaView>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // On a tab, chosen comes after tabText in the style array, so its color and weight win over
  // those of text.note.
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    bar: {
      flexDirection: 'row',
      paddingHorizontal: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    tab: { paddingHorizontal: 8, paddingVertical: 12 },
    tabText: text.note,
    chosen: { color: colors.qk_primaryColor, fontWeight: '600' },
  });
}
