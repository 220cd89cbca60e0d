import { useRef, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { FormFooter } from '../../../components/form/FormFooter';
import { FormScroll } from '../../../components/form/FormScroll';
import { ListViewTextArrowCell } from '../../../components/form/ListViewTextArrowCell';
import { RemarkView } from '../../../components/form/RemarkView';
import { Touchable } from '../../../components/form/Touchable';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { uploadPictures } from '../../../components/picture/uploadPictures';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { Toast } from '../../../components/popup/Toast';
import { jumpToScan } from '../../../components/scan/jumpToScan';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { SaveKey } from '../../../core/saving/SaveKey';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { ShopQRCode } from '../ShopManageStore';
import { shopApi } from '../shopApi';
import { ShopCodeTile } from './ShopCodeTile';
import { pictureOf } from './ShopForm';
import { useAsyncOperation } from './useAsyncOperation';

/** One of the shop's QR codes, such as that of its own page or of a group chat. */
export function EditShopQRCodeScreen(props: ScreenProps<{ item?: ShopQRCode }>) {
  const { navigation, route } = props;
  const item = route.params?.item;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [qrcode, setQrcode] = useState(item?.qrContent ?? '');
  const [pictureId, setPictureId] = useState<string>(item?.docId ?? '');
  const [remark, setRemark] = useState<string>(item?.rem ?? '');
  const { executeWithToast } = useAsyncOperation();
  const [saveKey] = useState(() => new SaveKey(item ? undefined : 'shop code'));
  const isSaved = useRef(false);
  const before = [item?.qrContent ?? '', item?.docId ?? '', item?.rem ?? ''].join('\n');
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !isSaved.current && [qrcode, pictureId, remark].join('\n') !== before,
  });
  const centerImageSource = pictureId ? { uri: pictureOf(pictureId) } : undefined;

  function scan() {
    jumpToScan({
      params: {
        didReceivedData(code, done) {
          setQrcode(code);
          done(false);
        },
      },
    });
  }

  async function choosePicture() {
    const [id] = await uploadPictures({ cropping: { width: 200, height: 200 } });
    if (id) setPictureId(id);
  }

  function finish() {
    isSaved.current = true;
    stores.shopManageStore.getShopQRCode();
    navigation.goBack();
  }

  function save() {
    if (!qrcode) return Toast.show(t('scanOrInputCode'));
    const { shopId } = stores.shopManageStore;
    const fields = { qrContent: qrcode, docId: pictureId, rem: remark, shopId };
    executeWithToast(
      () =>
        saveKey.save((hashKey, savedId) =>
          shopApi.addShopQRCode({ jsonParam: { ...fields, id: item?.id ?? savedId, hashKey } }),
        ),
      { successMessage: t('saveSuccess'), onSuccess: finish },
    );
  }

  async function remove() {
    if (!(await asyncConfirmAlert({ message: t('deleteCodeQuestion'), showCancelBtn: true })))
      return;
    executeWithToast(() => shopApi.deleteShopQRCode({ jsonParam: { id: item?.id } }), {
      onSuccess: finish,
    });
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('shopQrCodes')}
        navigationRightItem={t('save')}
        onRightClickHandler={save}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <SeparatorLine height={10} transparent />
          <ListViewTextArrowCell
            style={styles.code}
            title={
              <ShopCodeTile
                code={qrcode}
                picture={centerImageSource}
                onPress={() =>
                  qrcode
                    ? navigation.navigate('ShopQRCodeScreen', {
                        code: qrcode,
                        centerImageSource,
                        tip: remark,
                      })
                    : scan()
                }
              />
            }
            accessoryView={
              <Touchable hitSlop={12} accessibilityRole="button" onPress={scan}>
                <Text style={styles.scan}>{t('rescan')}</Text>
              </Touchable>
            }
            arrowHidden
          />
          <FormEditorCell
            title={t('codeContent')}
            placeholder={t('scanOrInputCode')}
            value={qrcode}
            onValueChange={setQrcode}
          />
          <ListViewTextArrowCell
            title={t('addQRCodeToCenterPic')}
            value={pictureId ? t('chosen') : ''}
            tapHandler={choosePicture}
          />
          <SeparatorLine height={10} transparent />
          <RemarkView value={remark} onChangeText={setRemark} />
        </FormScroll>
        {item ? <FormFooter text={t('delete')} onClick={remove} /> : null}
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    scan: texts(theme).link,

    code: { height: 99 },
  });
}
