/*
 * Shows a popup card about a sale: a title, a strip of figures, a scrolling table of goods and a
 * row of buttons. The caller hands over finished data and two callbacks, and the card itself reads
 * only the names of the two spec columns from the stores. PopupHost.hide is awaited before the
 * card is shown, and a button closes the card before its own handler runs.
 */
import { useContext } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Touchable } from '../components/form/Touchable';
import { PopupContext } from '../components/popup/ModalContainer';
import { PopupHost } from '../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { stores } from '../core/stores';
import { type TextKey, t } from '../core/texts/i18n';
import { TextTable } from '../purchase/ticket/TextTable';

interface PushedOrder {
  /** Who sold it. */
  title: string;
  /** What is still to be done with its goods. */
  takeIn?: TextKey;
  /**
   * The name is also the React key of its figure, so two figures of one order need different
   * names.
   */
  figures: { name: string; value: string }[];
  /** Goods, colour, size, number. */
  rows: string[][];
}

interface Props {
  data: PushedOrder;
  storageHandler: () => void;
  showDoc: () => void;
}

/**
 * The card takes nine tenths of the window up to this width: a window of 400 gives 360, one of
 * 1000 gives 560 instead of 900.
 */
const WIDEST = 560;

/** What a wholesaler has just sold to the shop. */
export const PushSaleOrderModal = {
  async show(data: PushedOrder, storageHandler: () => void, showDoc: () => void) {
    await PopupHost.hide();
    const props = { data, storageHandler, showDoc };
    // With maskClosable false, a touch beside the card is no answer; the user has to choose a
    // button.
    PopupHost.show(<PushedSale {...props} />, { unique: true, maskClosable: false });
  },
};

function PushedSale(props: Props) {
  const { title, takeIn, figures, rows } = props.data;
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width, height } = useWindowDimensions();
  // The third button exists only when takeIn is set, so without it storageHandler can't be reached
  // from here. Close has an empty handler because every button closes the popup anyway. The texts
  // serve as keys and must differ from one another.
  const buttons = [
    { text: t('close'), onPress: () => undefined },
    { text: t('viewDetails'), onPress: props.showDoc },
    ...(takeIn ? [{ text: t(takeIn), onPress: props.storageHandler }] : []),
  ];
  return (
    <View style={[styles.card, { width: Math.min(width * 0.9, WIDEST) }]}>
      <Text style={styles.title}>{title}</Text>
      <View style={styles.figures}>
        {figures.map(({ name, value }) => (
          <View key={name} style={styles.figure}>
            <Text style={styles.name}>{name}</Text>
            <Text style={styles.value} numberOfLines={1}>
              {value}
            </Text>
          </View>
        ))}
      </View>
      <ScrollView style={{ maxHeight: height / 3 }}>
        <TextTable
          header={[
            t('goods'),
            stores.commonStore.spec1.name,
            stores.commonStore.spec2.name,
            t('num'),
          ]}
          rows={rows}
          widths={[100, 50]}
        />
      </ScrollView>
      <View style={styles.buttons}>
        {buttons.map(({ text, onPress }) => (
          <Touchable
            key={text}
            role="button"
            style={styles.button}
            onPress={async () => {
              // The handler waits until the popup has closed, so a page or popup it opens doesn't
              // meet this one. If closing rejects, the handler doesn't run.
              await popup.close();
              onPress();
            }}
          >
            <Text style={styles.buttonText}>{text}</Text>
          </Touchable>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      padding: 12,
      gap: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, textAlign: 'center' },
    figures: {
      height: 50,
      flexDirection: 'row',
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_popBorderColor,
    },
    figure: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 2 },
    name: text.note,
    value: text.value,
    buttons: { height: 50, flexDirection: 'row' },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    buttonText: text.link,
  });
}
