/*
 * Draws one card for a printer template of the shop: its scene and name, its code, how its cloud
 * printer fares, and buttons that act on it. Nearly everything is worked out from the template at
 * each render; only the name of the printer's kind is kept as state, since it has to be fetched.
 * Menu entries and the link on the card name an action by its key, and one function runs it and
 * shows its failure. Editing is left to the parent.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { RowTitle, RowWithButtons } from '../../components/list/RowWithButtons';
import { Spacer } from '../../components/list/Spacer';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { CloudDeviceStatus } from '../../devices/cloud/CloudDeviceStore';
import type { CloudPrinterStates } from '../../devices/printers/CloudPrinterStates';
import { connectPrinter, needsWifi } from '../../devices/printers/connectPrinter';
import { PrinterStatus } from '../../devices/printers/PrinterStatus';
import type { ShopTemplate } from '../Print3TemplateManager';
import { fetchPrinterTypeName } from './fetchPrinterTypeName';
import { layoutOpener } from './layoutOpener';
import { sceneLabel } from './sceneLabel';
import { isInUse, templateActions } from './templateActions';

interface Props {
  template: ShopTemplate;
  /** Which cloud printers are on. */
  states: CloudPrinterStates;
  /**
   * Called from the card, from its title and from the edit button.
   */
  onEdit: (template: ShopTemplate) => void;
}

/** A printer of the shop with what it prints. */
export const TemplateItemView = observer(function TemplateItemView(props: Props) {
  const { template, states, onEdit } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { scene } = template;
  // Undefined when there is nothing to lay out, as for parcels; the button is then left out.
  const openLayout = layoutOpener(template);
  // Goes by the current user: a template hidden for one may be in use for another.
  const isUsed = isInUse(template);
  const status = states.byCode.get(template.code ?? '');
  // The list's own name stands here until the effect has its answer. This first value counts only
  // when the card is mounted.
  const [printer, setPrinter] = useState<string | undefined>(template.templateName);

  // Runs again when the list brings a new template object, even one with the same id. A failed
  // request leaves the text as it was.
  useEffect(() => {
    // The card says enough without it.
    fetchPrinterTypeName(template).then(setPrinter, () => undefined);
  }, [template]);

  // Each key here needs its entry in the actions below; their string keys keep the compiler from
  // noticing one that is absent.
  const more = [
    { key: 'use', title: t(isUsed ? 'disableTemplate' : 'useTemplate') },
    ...(needsWifi(template) ? [{ key: 'connect', title: t('cloudNetConfigGoConfigure') }] : []),
    { key: 'delete', title: t('delete') },
  ];

  const actions: Record<string, () => Promise<void>> = {
    // Hands over the wanted state and not a toggle: a template in use gives false, which is sent
    // as hide: true.
    use: () => templateActions.setShown(template, !isUsed),
    connect: () => connectPrinter(template),
    delete: () => templateActions.remove(template),
  };
  // Removing and hiding let their errors through, so they are shown here. The test page isn't
  // among these actions, as it reports its own failure and resolves to false.
  const run = (key: string) => actions[key]().catch(showError);

  // A card out of use is dimmed and says so in place of a status. The link to the network setup
  // needs all three: offline, in use, and a printer that needs Wi-Fi.
  return (
    <View style={[styles.card, !isUsed && styles.unused]}>
      <RowWithButtons style={styles.main} onPress={() => onEdit(template)}>
        <Text style={styles.scene}>{sceneLabel(scene)}</Text>
        <RowTitle style={styles.names} onPress={() => onEdit(template)}>
          <Text style={styles.name} numberOfLines={1}>
            {template.name}
          </Text>
          <Text style={styles.note}>{printer}</Text>
        </RowTitle>
        <View style={styles.printer}>
          <Text style={styles.code}>{template.code || template.printerMac}</Text>
          {status && isUsed ? <PrinterStatus status={status} /> : null}
          {status === CloudDeviceStatus.OFFLINE && isUsed && needsWifi(template) ? (
            <Touchable hitSlop={8} accessibilityRole="button" onPress={() => run('connect')}>
              <Text style={styles.link}>{t('cloudNetConfigGoConfigure')}</Text>
            </Touchable>
          ) : null}
          {isUsed ? null : <Text style={styles.note}>{t('templateIsDisabled')}</Text>}
        </View>
      </RowWithButtons>
      <View style={styles.buttons}>
        <DropdownMenu items={more} onSelectItem={({ key }) => run(key)}>
          <Text style={styles.more}>{t('more')}</Text>
        </DropdownMenu>
        <Spacer />
        {openLayout ? <OptionButton title={t('chooseTemplate')} onPress={openLayout} /> : null}
        <OptionButton
          title={t('printTestPage')}
          onPress={() => templateActions.printTestPage(template)}
        />
        <OptionButton title={t('edit')} onPress={() => onEdit(template)} />
      </View>
    </View>
  );
});

/**
 * At least 32 high, with 6 more to touch above and below: 44 in all.
 */
function OptionButton({ title, onPress }: { title: string; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable hitSlop={6} style={styles.button} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.buttonText}>{title}</Text>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The line height of the menu's text equals the least height of the buttons, 32, so they line up
  // in one row; long translations wrap onto the next.
  return StyleSheet.create({
    card: {
      marginHorizontal: 12,
      marginBottom: 10,
      padding: 14,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    unused: { opacity: 0.6 },
    main: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    scene: text.tag,
    names: { flex: 1, gap: 2 },
    name: text.name,
    note: text.note,
    link: { ...text.note, color: colors.qk_primaryColor },
    printer: { alignItems: 'flex-end', gap: 2 },
    code: text.body,
    buttons: {
      marginTop: 14,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: 8,
    },
    more: { ...text.body, lineHeight: 32 },
    button: {
      minHeight: 32,
      paddingHorizontal: 12,
      justifyContent: 'center',
      borderWidth: 1,
      borderRadius: 16,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    buttonText: text.body,
  });
}
