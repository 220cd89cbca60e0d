import { StyleSheet, Text, View } from 'react-native';
import { List } from '../../components/list/List';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import licences from './licences.json';

/** The notices that the packages of this application ask for. */
export function LicencesScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('openSourceLicences')} />
      <DuoContentSafeAreaView style={styles.page}>
        <List
          data={licences}
          keyExtractor={(text) => text}
          contentContainerStyle={styles.texts}
          renderItem={({ item }) => (
            <Text style={styles.text} selectable>
              {item}
            </Text>
          )}
        />
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: theme.colors.qk_primaryBackgroundColor },
    texts: { padding: 16, gap: 32 },
    text: texts(theme).note,
  });
}
