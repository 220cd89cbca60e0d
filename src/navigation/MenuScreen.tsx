import { useEffect } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconFont } from '../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { HEADER_HEIGHT } from '../duo/NavigationHeader';
import type { ScreenProps } from './ScreenProps';

interface Params {
  options: string[];
  currSelected?: number;
  onSelect?: (index: number) => void;
  onDismiss?: () => void;
}

/** A menu under the title of the screen from which it was opened. */
export function MenuScreen({ navigation, route }: ScreenProps<Params>) {
  const { options, currSelected, onSelect, onDismiss } = route.params;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { top } = useSafeAreaInsets();

  useEffect(
    () => navigation.addListener('beforeRemove', () => onDismiss?.()),
    [navigation, onDismiss],
  );

  return (
    <View style={[styles.page, { paddingTop: top + HEADER_HEIGHT }]}>
      <Pressable style={StyleSheet.absoluteFill} onPress={() => navigation.goBack()} />
      <ScrollView role="menu" style={styles.menu}>
        {options.map((title, index) => (
          <Pressable
            key={title}
            role="menuitem"
            aria-selected={index === currSelected}
            style={styles.option}
            onPress={() => {
              navigation.goBack();
              onSelect?.(index);
            }}
          >
            <Text style={[styles.title, index === currSelected && styles.selected]}>{title}</Text>
            {index === currSelected && (
              <IconFont name="ic_success" size={16} color={theme.colors.qk_primaryColor} />
            )}
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, alignItems: 'center', paddingBottom: 24 },
    menu: {
      flexGrow: 0,
      minWidth: 180,
      maxWidth: 320,
      marginTop: 4,
      borderRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
      boxShadow: '0 4px 24px #00000033',
    },
    option: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 16,
      paddingHorizontal: 16,
      minHeight: 48,
    },
    title: text.name,
    selected: { color: colors.qk_primaryColor, fontWeight: '600' },
  });
}
