import { observer } from 'mobx-react-lite';
import { type ReactNode, useRef, useState } from 'react';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { FormScroll } from '../../../components/form/FormScroll';
import { RemarkView } from '../../../components/form/RemarkView';
import { useReading } from '../../../components/list/useReading';
import { uploadPictures } from '../../../components/picture/uploadPictures';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { shopApi } from '../shopApi';
import { PictureTiles } from './PictureTiles';
import type { ChosenAddress } from './ShopAddressListScreen';
import { ShopCodes } from './ShopCodes';
import { ShopForm } from './ShopForm';
import { ShopSectionHeader } from './ShopSectionHeader';
import { TimeZonePicker } from './TimeZonePicker';

const LOGO = { width: 400, height: 400 };

/** What customers and receipts learn of the shop. Whoever may not change it reads it. */
export const ShopDetailScreen = observer(function ShopDetailScreen(
  props: ScreenProps<{ shopId: number }>,
) {
  const { navigation, route } = props;
  const { shopId } = route.params;
  const [form] = useState(() => new ShopForm(shopId));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => form.hasChanges });
  const isSaving = useRef(false);
  const mayEdit = PermissionSvc.hasPermission(Features.funcSetting.setting);
  const { fields } = form;

  const { unread } = useReading(() => {
    stores.shopManageStore.getShopQRCode();
    return form.load();
  });

  async function save() {
    if (isSaving.current || !fields) return;
    if (!fields.name.trim()) return Toast.show(t('inputName'));
    isSaving.current = true;
    try {
      await withLoading(form.save);
      Toast.show(t('saveSuccess'));
      navigation.goBack();
    } catch (error) {
      showError(error as Error);
    } finally {
      isSaving.current = false;
    }
  }

  async function addLogo(key: 'logoDocId' | 'logoPrintFileId') {
    const [id] = await uploadPictures({ cropping: LOGO });
    if (id) form.change({ [key]: id });
  }

  async function addPhotos() {
    form.addPhotos(await uploadPictures({ maxFiles: form.photosLeft }));
  }

  async function chooseTimeZone() {
    if (!fields?.timeZone) return;
    const { data } = await withLoading(() => shopApi.timeZones({ id: shopId }));
    const [zones, chosen] = [data.rows ?? [], fields.timeZone.id];
    TimeZonePicker.show({ zones, chosen, onConfirm: (timeZone) => form.change({ timeZone }) });
  }

  const takeAddress = ({ address, lng, lat }: ChosenAddress) => form.change({ address, lng, lat });

  let content: ReactNode = unread;
  if (fields) {
    const text = (key: 'phone' | 'tel' | 'weChat' | 'houseNo') => ({
      readOnly: !mayEdit,
      value: fields[key],
      onValueChange: (value: string) => form.change({ [key]: value }),
    });
    const number = (key: 'shopArea' | 'annualRent') => ({
      keyboardType: 'numeric' as const,
      readOnly: !mayEdit,
      value: fields[key],
      onValueChangeCheck: (value: string) =>
        Number(value) >= 0 ? undefined : t('pleaseInputNumber'),
      onValueChange: (value: string) => form.change({ [key]: value }),
    });
    const logo = (key: 'logoDocId' | 'logoPrintFileId') => ({
      ids: fields[key] ? [fields[key]] : [],
      onAdd: mayEdit && !fields[key] ? () => addLogo(key) : undefined,
      onRemove: mayEdit ? () => form.change({ [key]: '' }) : undefined,
    });
    content = (
      <FormScroll>
        <ShopSectionHeader title={t('shopLogo')} />
        <PictureTiles label={t('shopLogo')} {...logo('logoDocId')} />
        <FormEditorCell
          required
          title={t('shopName')}
          readOnly={!mayEdit}
          value={fields.name}
          maxLength={50}
          onValueChange={(name) => form.change({ name })}
        />
        <FormEditorCell title={t('shopPhone')} {...text('phone')} />
        <FormEditorCell title={t('contactPhone')} {...text('tel')} />
        {fields.weChat || stores.commonStore.isChinese ? (
          <FormEditorCell title={t('wechat')} {...text('weChat')} />
        ) : null}
        <FormEditorCell
          title={t('shopAddress')}
          placeholder={t('inputShopAddress')}
          readOnly={!mayEdit}
          value={fields.address}
          onPress={
            mayEdit
              ? () =>
                  navigation.navigate('ShopAddressListScreen', {
                    address: fields.address,
                    onChoose: takeAddress,
                  })
              : undefined
          }
        />
        <FormEditorCell title={t('houseNo')} {...text('houseNo')} />
        {fields.timeZone && (
          <FormEditorCell
            title={t('timeZone')}
            readOnly={!mayEdit}
            value={fields.timeZone.name}
            onPress={mayEdit ? () => chooseTimeZone().catch(showError) : undefined}
          />
        )}
        <FormEditorCell title={t('shopArea')} valSubfix="m²" {...number('shopArea')} />
        {mayEdit && (
          <FormEditorCell
            title={t('annualRent')}
            valSubfix={stores.commonStore.curMoneyUnit}
            {...number('annualRent')}
          />
        )}
        <ShopSectionHeader title={t('receiptLogo')} description={t('printedOnReceipts')} />
        <PictureTiles label={t('receiptLogo')} {...logo('logoPrintFileId')} />
        <ShopSectionHeader title={t('shopPhotos')} />
        <PictureTiles
          label={t('shopPhotos')}
          ids={fields.photoIds}
          onAdd={mayEdit && form.photosLeft > 0 ? addPhotos : undefined}
          onRemove={mayEdit ? form.removePhoto : undefined}
        />
        <ShopCodes navigation={navigation} mayEdit={mayEdit} />
        <RemarkView
          value={fields.remark}
          editable={mayEdit}
          onChangeText={(remark) => form.change({ remark })}
        />
      </FormScroll>
    );
  }
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('shopManage')}
        navigationRightItem={mayEdit && fields ? t('save') : undefined}
        onRightClickHandler={save}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        {content}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});
