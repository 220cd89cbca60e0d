import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../../components/form/Touchable';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { ShopQRCode } from '../ShopManageStore';
import { shopApi } from '../shopApi';
import { ShopCodeTile } from './ShopCodeTile';
import { pictureOf } from './ShopForm';
import { ShopSectionHeader } from './ShopSectionHeader';
import { useAsyncOperation } from './useAsyncOperation';

interface Props {
  navigation: ScreenProps['navigation'];
  mayEdit: boolean;
}

const pictureIn = ({ docId }: ShopQRCode) => (docId ? { uri: pictureOf(docId) } : undefined);

/** The shop's QR codes. Who may change them opens one, or ticks several to delete them. */
export const ShopCodes = observer(function ShopCodes({ navigation, mayEdit }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { shopManageStore } = stores;
  const { qrcodeList } = shopManageStore;
  /** Nothing while codes are opened, not chosen. */
  const [ticked, setTicked] = useState<readonly number[]>();
  const { executeWithToast } = useAsyncOperation();
  const chosen = qrcodeList.filter(({ id }) => ticked?.includes(id));

  function press(code: ShopQRCode) {
    const { id } = code;
    if (ticked) {
      setTicked(ticked.includes(id) ? ticked.filter((one) => one !== id) : [...ticked, id]);
    } else if (mayEdit) navigation.navigate('EditShopQRCdoeScreen', { item: code });
    else {
      navigation.navigate('ShopQRCodeScreen', {
        code: code.qrContent,
        tip: code.rem,
        centerImageSource: pictureIn(code),
      });
    }
  }

  async function remove() {
    const message = t('deleteCodesQuestion', { num: chosen.length });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    const ids = chosen.map(({ id }) => id).join();
    await executeWithToast(() => shopApi.deleteMultipleShopQRCode({ jsonParam: { ids } }), {
      onSuccess() {
        setTicked(undefined);
        shopManageStore.getShopQRCode();
      },
    });
  }

  const button = (title: string, onPress: () => void) => (
    <Touchable hitSlop={10} role="button" onPress={onPress}>
      <Text style={styles.link}>{title}</Text>
    </Touchable>
  );

  return (
    <>
      <View style={styles.header}>
        <ShopSectionHeader
          title={t('shopQrCodes')}
          description={ticked ? undefined : t('shopQrCodesHint')}
        />
        <View style={styles.buttons}>
          {chosen.length ? button(t('delete'), remove) : null}
          {ticked ? button(t('cancel'), () => setTicked(undefined)) : null}
          {mayEdit && !ticked && qrcodeList.length > 1
            ? button(t('select'), () => setTicked([]))
            : null}
        </View>
      </View>
      <View style={styles.codes}>
        {qrcodeList.map((code) => (
          <ShopCodeTile
            key={code.uid}
            code={code.qrContent}
            picture={pictureIn(code)}
            label={code.rem}
            isTicked={ticked?.includes(code.id)}
            onPress={() => press(code)}
          />
        ))}
        {mayEdit && !ticked ? (
          <ShopCodeTile
            label={t('add')}
            onPress={() => navigation.navigate('EditShopQRCdoeScreen', {})}
          />
        ) : null}
      </View>
    </>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    header: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
    buttons: { flexDirection: 'row', gap: 20, marginLeft: 'auto', paddingHorizontal: 16 },
    link: texts(theme).link,
    codes: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, padding: 16 },
  });
}
