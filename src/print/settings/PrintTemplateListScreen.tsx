import { observer } from 'mobx-react-lite';
import { SectionList, StyleSheet, Text } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { EmptyView } from '../../components/list/EmptyView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { useCloudPrinterStates } from '../../devices/printers/useCloudPrinterStates';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ShopTemplate } from '../Print3TemplateManager';
import { PrintManager } from '../PrintManager';
import { ConnectType } from '../PrintTemplate';
import { TemplateItemView } from './TemplateItemView';

interface Props extends Pick<ScreenProps, 'navigation'> {
  /** It stands below another page's header. */
  embedded?: boolean;
}

/** The shop's printers, each with what it prints. */
export const PrintTemplateListScreen = observer(function PrintTemplateListScreen(props: Props) {
  const { navigation, embedded } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const manager = PrintManager.shared().print3TemplateManager;
  const states = useCloudPrinterStates(manager.cloudBoxPrintTemplates.length > 0);

  const { unread } = useReading(() => manager.loadTemplate());

  const edit = (template: ShopTemplate) =>
    navigation.navigate('PrintTemplateEditScreen', { template });

  function add() {
    const options = [t('cloudBoxPrint'), t('blePrint')];
    ActionSheet.showActionSheetWithOptions({ title: t('addPrinter'), options }, (place) => {
      const connectTypeId = place ? ConnectType.bluetooth : ConnectType.cloudBox;
      navigation.navigate('PrintTemplateEditScreen', { connectTypeId });
    });
  }

  const sections = [
    { title: t('cloudBoxPrint'), data: manager.cloudBoxPrintTemplates },
    { title: t('blePrint'), data: manager.localPrintTemplates },
  ].filter(({ data }) => data.length);

  return (
    <Page>
      {embedded ? null : <NavigationHeaderWithRoute navigationTitleItem={t('printTemplate')} />}
      <DuoContentSafeAreaView duoEdges={embedded ? [] : undefined}>
        <ListViewTextArrowCell
          title={t('basicSettings')}
          tapHandler={() => navigation.navigate('PrintBasicSettingScreen')}
        />
        <SeparatorLine height={10} transparent />
        <SectionList
          sections={sections}
          keyExtractor={({ id }) => String(id)}
          stickySectionHeadersEnabled={false}
          renderSectionHeader={({ section }) => <Text style={styles.title}>{section.title}</Text>}
          renderItem={({ item }) => (
            <TemplateItemView template={item} states={states} onEdit={edit} />
          )}
          ListEmptyComponent={
            manager.templates && !unread ? (
              <EmptyView emptyViewType="NOPRTEM" desc={t('noPrinterYet')} />
            ) : (
              unread
            )
          }
        />
        <FormFooter title={t('addPrinter')} onPress={add} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    title: { ...texts(theme).note, marginHorizontal: 16, marginBottom: 8 },
  });
}
