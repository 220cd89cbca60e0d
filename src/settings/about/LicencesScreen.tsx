import { StyleSheet, Text } from 'react-native';
import { List } from '../../components/list/List';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import licences from './licences.json';

/** The notices that the packages of this application ask for. */
export function LicencesScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('openSourceLicences')} />
      <DuoContentSafeAreaView>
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
    </Page>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    texts: { padding: 16, gap: 32 },
    text: texts(theme).note,
  });
}
