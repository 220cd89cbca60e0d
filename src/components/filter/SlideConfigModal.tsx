import { makeAutoObservable, observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import {
  FlatList,
  StyleSheet,
  Text,
  TouchableOpacity,
  useWindowDimensions,
  View,
} from 'react-native';
import { AppStorage } from '../../core/AppStorage';
import { t } from '../../core/texts/i18n';
import { LabelledSwitch } from '../form/LabelledSwitch';
import { PopupHost } from '../popup/PopupHost';
import { showError } from '../popup/showError';
import { ScreenScale } from '../theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface ConfigItem {
  key: string;
  title: string;
  /** The panel shows the item at present. */
  uiShow?: boolean;
}

interface Props {
  items?: readonly ConfigItem[];
  /** Under which the device keeps the keys of the items that are shown. */
  storageKey: string;
  onUpdateCompleted?: () => void;
}

class Store {
  readonly showItems = observable.map<string, ConfigItem>([], { deep: false });

  constructor(
    items: readonly ConfigItem[],
    readonly storageKey: string,
  ) {
    for (const item of items) if (item.uiShow) this.showItems.set(item.key, item);
    makeAutoObservable(this, { showItems: false, storageKey: false });
  }

  toggle(item: ConfigItem) {
    if (!this.showItems.delete(item.key)) this.showItems.set(item.key, item);
  }

  save() {
    return AppStorage.save({ key: this.storageKey, data: [...this.showItems.keys()] });
  }
}

const noItems: ConfigItem[] = [];

/** Lets the user choose which filters a panel shows. */
export const SlideConfigModal = observer(function SlideConfigModal(props: Props) {
  const { items = noItems, storageKey, onUpdateCompleted } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width, height } = useWindowDimensions();
  const store = useMemo(() => new Store(items, storageKey), [items, storageKey]);

  async function confirm() {
    try {
      await store.save();
      onUpdateCompleted?.();
      await PopupHost.hide();
    } catch (error) {
      showError(error);
    }
  }

  const size = { width: Math.min(320, width - 30), maxHeight: height - 40 };
  return (
    <View style={[styles.card, size]}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('configFilter')}</Text>
      </View>
      <FlatList
        data={items}
        keyExtractor={({ key }) => key}
        renderItem={({ item }) => <ConfigRow store={store} item={item} />}
      />
      <Text style={styles.tip}>{t('configFilterTip')}</Text>
      <View style={styles.footer}>
        <TouchableOpacity
          style={styles.button}
          accessibilityRole="button"
          onPress={() => PopupHost.hide()}
        >
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </TouchableOpacity>
        <TouchableOpacity
          style={[styles.button, styles.confirmButton]}
          accessibilityRole="button"
          onPress={confirm}
        >
          <Text style={styles.confirm}>{t('confirm')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
});

const ConfigRow = observer(function ConfigRow({ store, item }: { store: Store; item: ConfigItem }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <LabelledSwitch
        value={store.showItems.has(item.key)}
        accessibilityLabel={item.title}
        onValueChange={() => store.toggle(item)}
      >
        <Text style={styles.rowText}>{item.title}</Text>
      </LabelledSwitch>
    </View>
  );
});

export const showSlideConfig = (props: Props) => PopupHost.show(<SlideConfigModal {...props} />);

function getStyles(theme: Theme) {
  const text = texts(theme);
  const { colors } = theme;
  const { tertiaryInfo, primary } = {
    tertiaryInfo: colors.qk_tertiaryInfoColor,
    primary: colors.qk_primaryColor,
  };
  return StyleSheet.create({
    card: {
      aspectRatio: 0.5625,
      borderRadius: 8,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    header: {
      height: 44,
      marginBottom: 2,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: texts(theme).name,
    row: {
      height: 44,
      paddingHorizontal: 15,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    rowText: texts(theme).body,
    tip: { margin: 10, fontSize: ScreenScale.fontSize(11), color: colors.qk_redColor },
    footer: { height: 54, flexDirection: 'row' },
    button: {
      flex: 1,
      margin: 10,
      borderRadius: 5,
      borderWidth: StyleSheet.hairlineWidth * 2,
      borderColor: tertiaryInfo,
      alignItems: 'center',
      justifyContent: 'center',
    },
    confirmButton: { borderColor: primary },
    cancel: { ...text.body, color: tertiaryInfo },
    confirm: { ...text.body, color: primary },
  });
}
