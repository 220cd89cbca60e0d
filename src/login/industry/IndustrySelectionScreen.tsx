/*
 * Shows the industries with the current one marked and leads to the confirmation when another is
 * tapped. Nothing is changed here: the option goes on as a route param, and selectedItem in the
 * store keeps the mark on the current industry if the user comes back.
 */
import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { IndustryOptions } from './IndustryOptions';

/** Another industry for a shop that works already. */
export const IndustrySelectionScreen = observer(function IndustrySelectionScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { selectedItem } = stores.industrySelectionStore;
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('changeIndustry')} />
      <ScrollView contentContainerStyle={styles.content}>
        <Text style={styles.tip}>{t('changeIndustryTip')}</Text>
        <IndustryOptions
          chosen={selectedItem}
          onChoose={(option) => {
            // A tap on the current industry does nothing, as the change would clear the shop for
            // no gain. While selectedItem is null its code reads as undefined, so every option
            // passes.
            if (option.code === selectedItem?.code) return;
            navigation.navigate('IndustrySeletionCheckScreen', { option });
          }}
        />
      </ScrollView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { padding: 16, width: '100%', maxWidth: 640, alignSelf: 'center' },
    tip: { ...text.body, marginBottom: 16, color: colors.qk_tertiaryInfoColor },
  });
}
