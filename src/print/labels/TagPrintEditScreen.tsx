import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { TextWithArrowView } from '../../components/form/TextWithArrowView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { tagSettings } from './tagSettings';

/** The printer counts from 0, people from 1. */
const CHOICES: { name: string; title: TextKey; count: number; usual: number }[] = [
  { name: 'contrast', title: 'labelDarkness', count: 4, usual: 1 },
  { name: 'speed', title: 'labelSpeed', count: 6, usual: 3 },
];

/** How the label printer works; kept with the template, when that is saved. */
export const TagPrintEditScreen = observer(function TagPrintEditScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const settings = tagSettings();
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('labelPrinterSettings')} />
      <DuoContentSafeAreaView>
        <SeparatorLine height={10} transparent />
        {CHOICES.map(({ name, title, count, usual }) => {
          const options = Array.from({ length: count }, (_, place) =>
            place === usual ? t('usualChoice', { number: place + 1 }) : String(place + 1),
          );
          return (
            <View key={name}>
              <TextWithArrowView
                textName={t(title)}
                textValue={options[Number(settings.setting.get(name) ?? usual)]}
                itemStyle={styles.row}
                onArrowClick={() =>
                  ActionSheet.showActionSheetWithOptions({ title: t(title), options }, (place) =>
                    settings.setValue(name, place),
                  )
                }
              />
              <SeparatorLine />
            </View>
          );
        })}
        <Text style={styles.tip}>{t('savedWithTemplateTip')}</Text>
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const paddingLeft = 16;
  return StyleSheet.create({
    row: { paddingLeft, paddingRight: 16 },
    tip: { ...texts(theme).note, paddingLeft, paddingVertical: 10 },
  });
}
