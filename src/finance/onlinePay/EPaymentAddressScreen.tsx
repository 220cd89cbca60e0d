/*
 * Edits the shop's address as two parts, an area from a picker and a typed detail, and writes both
 * into the shared EPaymentStore on confirmation. Nothing is sent to the server here: the fields
 * stay among the store's entered values until the shop step is saved. Leaving with unconfirmed
 * changes goes through useUnsavedWork.
 */
import { useRef, useState } from 'react';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { useAreaNames } from '../../components/picker/useAreaNames';
import { useAreaPicker } from '../../components/picker/useAreaPicker';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { EPaymentStore } from './EPaymentStore';
import { findRegionCodes } from './findRegionCodes';

/** Where the shop is: chosen down to the district, and typed from there on. */
export function EPaymentAddressScreen({
  navigation,
  route,
}: ScreenProps<{ store: EPaymentStore }>) {
  const { store } = route.params;
  const chooseArea = useAreaPicker();
  const { addrDetail = '', subMchAddress = '' } = store.subMchData;
  // Stays empty until an area is picked here; the area from before is then taken from the saved
  // address text.
  const [names, setNames] = useState<string[]>([]);
  const shownNames = useAreaNames(names);
  const [detail, setDetail] = useState(addrDetail);
  // A ref rather than state, because hasChanges may be asked right after confirm sets it, before
  // another render.
  const isEntered = useRef(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !isEntered.current && (names.length > 0 || detail !== addrDetail),
  });
  // The store keeps area and detail joined, so the area is what remains without the detail:
  // "NorthportEast5 Mill Road" with the detail "5 Mill Road" gives "NorthportEast". If the address
  // doesn't end with the detail, the area counts as unknown and has to be picked.
  const known = subMchAddress.endsWith(addrDetail)
    ? subMchAddress.slice(0, subMchAddress.length - addrDetail.length)
    : '';
  const area = names.join('') || known;

  async function confirm() {
    if (!area || !detail) {
      Toast.show(t('checkRequire'));
      return;
    }
    try {
      // Codes are looked up just for a newly picked area. Otherwise they are left out of enter,
      // and those already in the store stay.
      const codes = names.length ? await findRegionCodes(names) : undefined;
      const [provCode, cityCode, areaCode] = codes ?? [];
      store.enter({
        ...(codes && { provCode, cityCode, areaCode }),
        addrDetail: detail,
        subMchAddress: area + detail,
      });
      // Set before goBack, so that the confirmed values no longer count as unsaved work.
      isEntered.current = true;
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('shopAddress')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FormEditorCell
          title={t('area')}
          value={shownNames.reduce(spaced, '').trim() || known}
          placeholder={t('pleaseSelect')}
          showSeparator
          onPress={() =>
            chooseArea({ hideWithoutCity: true, selectedValue: names, onConfirm: setNames })
          }
        />
        <FormEditorCell
          title={t('detailAddress')}
          value={detail}
          placeholder={t('pleaseInput')}
          onValueChange={(text) => setDetail(text.trim())}
        />
        <FormFooter text={t('confirm')} onClick={confirm} />
      </DuoContentSafeAreaView>
    </Page>
  );
}
