/*
 * Shows the print templates of one cloud printer as cards, with buttons to test, add, edit, remove
 * and switch them. The templates come from the shared template manager and the online states from
 * `useCloudPrinterStates`; the two are matched by the printer's code. Loading starts when the
 * summary is first shown and can be repeated after a failure. Nothing is copied into local state
 * but the failure flag, so changes reach the screen through the two observer components.
 */
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { MenuText } from '../../components/form/MenuText';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { Touchable } from '../../components/form/Touchable';
import { Spacer } from '../../components/list/Spacer';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ShopTemplate } from '../../print/Print3TemplateManager';
import { PrintManager } from '../../print/PrintManager';
import { ConnectType } from '../../print/PrintTemplate';
import { layoutOpener } from '../../print/settings/layoutOpener';
import { sceneLabel } from '../../print/settings/sceneLabel';
import { isInUse, templateActions } from '../../print/settings/templateActions';
import { PrinterStatus } from './PrinterStatus';
import { PrintTestView } from './PrintTestView';
import { useCloudPrinterStates } from './useCloudPrinterStates';

interface Props {
  printerDeviceId: string;
}

/** What a cloud printer prints, and whether it is on. */
export const CloudPrinterConfigSummary = observer(function CloudPrinterConfigSummary({
  printerDeviceId,
}: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const states = useCloudPrinterStates();
  const manager = PrintManager.shared().print3TemplateManager;
  const [hasFailed, setHasFailed] = useState(false);
  // Several templates may share one printer, so this is a list. The test page takes the first that
  // is in use, or simply the first if none is.
  const own = manager.cloudBoxPrintTemplates.filter(({ code }) => code === printerDeviceId);
  // An empty list is truthy and counts as loaded. So do templates that the shared manager already
  // held: if loading them again fails, they stay on screen and the failure isn't shown.
  const isLoaded = Boolean(manager.templates);
  const missing = hasFailed ? 'listFailed' : 'loading';
  // Shown only while the printer has no template. Once loaded it says that there is none yet;
  // before that it tells a failed request from one still under way.
  const feedback = isLoaded ? 'noPrinterConfigYet' : missing;

  // Clearing the flag first brings back the loading text and hides the reload button until the
  // answer is there, so it can't be pressed twice. A rejection ends in the flag, not in an error
  // popup.
  function load() {
    setHasFailed(false);
    manager.loadTemplate().catch(() => setHasFailed(true));
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when it is first shown
  useEffect(load, []);

  // An existing template is handed over whole, while a new one starts from the connection type and
  // the printer's code, the same params that `openScannedDevice` gives for a scanned printer.
  const edit = (template: ShopTemplate) =>
    navigation.navigate('PrintTemplateEditScreen', { template });
  const add = () =>
    navigation.navigate('PrintTemplateEditScreen', {
      connectTypeId: ConnectType.cloudBox,
      code: printerDeviceId,
    });

  // The button at the end depends on the loading: none during the first request, `reload` after a
  // failure, and `addPrinterConfig` as soon as templates are there, even if this printer has none
  // of them.
  return (
    <View style={styles.summary}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('printerConfigs')}</Text>
        {own.length ? (
          <Touchable
            hitSlop={10}
            accessibilityRole="button"
            onPress={() => PrintTestView.show({ template: own.find(isInUse) ?? own[0] })}
          >
            <Text style={styles.link}>{t('printTestPage')}</Text>
          </Touchable>
        ) : null}
      </View>
      {own.map((template) => (
        <ConfigCard
          key={template.id}
          template={template}
          status={states.byCode.get(template.code ?? '')}
          onEdit={edit}
        />
      ))}
      {own.length ? null : <Text style={styles.feedback}>{t(feedback)}</Text>}
      {isLoaded || hasFailed ? (
        <SecondaryButton
          style={styles.add}
          text={t(isLoaded ? 'addPrinterConfig' : 'reload')}
          onPress={isLoaded ? add : load}
        />
      ) : null}
    </View>
  );
});

interface CardProps {
  template: ShopTemplate;
  /**
   * Missing while the printer's state isn't known; the card then leaves the status out rather than
   * guessing that it is offline.
   */
  status?: string;
  onEdit: (template: ShopTemplate) => void;
}

/**
 * An observer of its own, because it reads the template's name, scene and use itself: when one of
 * these changes, the card can redraw without relying on the list around it.
 */
const ConfigCard = observer(function ConfigCard({ template, status, onEdit }: CardProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { scene, templateName, name, code } = template;
  // Gives nothing for a template whose layout can't be opened from here, and the button is then
  // left out.
  const openLayout = layoutOpener(template);
  const isUsed = isInUse(template);
  // The keys are compared as text below: `'1'` puts the template into use, and any other key takes
  // it out.
  const choices = [
    { key: '1', title: t('useTemplate') },
    { key: '0', title: t('disableTemplate') },
  ];
  // The row of actions lies outside the touchable body, so pressing delete or the menu doesn't
  // open the editor as well. Removing and switching are asynchronous, and their failures go to
  // `showError`; without the catch they would be unhandled rejections.
  return (
    <View style={styles.card}>
      <DebouncedTouchable
        style={styles.body}
        accessibilityRole="button"
        onPress={() => onEdit(template)}
      >
        <View style={styles.line}>
          <Text style={styles.name} numberOfLines={1}>
            {templateName || name}
          </Text>
          <Text style={styles.scene}>{sceneLabel(scene)}</Text>
        </View>
        <View style={styles.line}>
          <Text style={styles.code}>{code}</Text>
          {status ? <PrinterStatus status={status} /> : null}
        </View>
      </DebouncedTouchable>
      <View style={styles.actions}>
        <Touchable
          hitSlop={8}
          accessibilityRole="button"
          onPress={() => templateActions.remove(template).catch(showError)}
        >
          <Text style={styles.action}>{t('delete')}</Text>
        </Touchable>
        {openLayout ? (
          <Touchable hitSlop={8} accessibilityRole="button" onPress={openLayout}>
            <Text style={styles.action}>{t('template')}</Text>
          </Touchable>
        ) : null}
        <Spacer />
        <DropdownMenu
          items={choices}
          onSelectItem={({ key }) =>
            templateActions.setShown(template, key === '1').catch(showError)
          }
        >
          <MenuText
            text={t(isUsed ? 'useTemplate' : 'disableTemplate')}
            textStyle={[styles.action, isUsed && { color: colors.qk_greenColor }]}
          />
        </DropdownMenu>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // Carries the colour alone. The width is set where it is used: on all sides of a card, but just
  // on top of its actions, where it divides them from the body.
  const hairline = { borderColor: colors.qk_primaryBorderColor };
  return StyleSheet.create({
    summary: { gap: 10 },
    header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
    title: text.heading,
    link: { ...text.body, color: colors.qk_primaryColor },
    feedback: { ...text.note, paddingVertical: 16, textAlign: 'center' },
    card: {
      ...hairline,
      borderWidth: StyleSheet.hairlineWidth,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    body: { gap: 6, padding: 14 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    name: { ...text.name, flex: 1 },
    scene: text.caption,
    code: { ...text.note, flex: 1 },
    actions: {
      ...hairline,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 20,
      minHeight: 44,
      paddingHorizontal: 14,
      borderTopWidth: StyleSheet.hairlineWidth,
    },
    action: { ...text.body, lineHeight: 28 },
    add: { alignSelf: 'center', paddingHorizontal: 20 },
  });
}
