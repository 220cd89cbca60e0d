/*
 * Draws the upper part of the card of one new goods and connects it with the batch store. Names,
 * tag price, pictures and numbers are edited in place, while prices, properties, barcodes, colours
 * and sizes open other screens, which get the store or callbacks into it. The parts keep no copy
 * of the data: they look everything up by the goods' ID and, as observers, render again when it
 * changes. The only thing remembered here is the set of numbers from before one was typed for all
 * sizes. Which rows appear depends on the shop's settings and on whether both colours and sizes
 * are chosen.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { KZImageView } from '../../components/picture/KZImageView';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { mentionError } from '../../components/popup/mentionError';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { track } from '../../core/usage/track';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import type { SkuBarcode } from '../editor/GoodsDetail';
import { MOST_PICTURES } from '../editor/images/GoodsPictures';
import { pickPictures } from '../editor/images/pickPictures';
import { skuKey } from '../editor/skuKey';
import type { ChosenSpec } from '../specs/ColorSizeStore';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';
import { chooseProperty } from './chooseProperty';
import { takeChoice } from './takeChoice';

/**
 * The card passes the same three on to its picture and size parts, which look up the goods by
 * themselves.
 */
interface Props {
  store: BatchAddGoodsStore;
  uniqueID: string;
  navigation: ScreenProps['navigation'];
}

/** A new goods: its name and code, its pictures, and the ways to all else that it has. */
export const GoodsHeaderCell = observer(function GoodsHeaderCell(props: Props) {
  const { store, uniqueID, navigation } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const own = store.goodsItems.get(uniqueID);
  const { prices, conflicts, uiConfig } = store;
  // The goods' own entry wins over the common one, and what is shown may differ from what is
  // stored, as with a brand that is stored by its ID.
  const shown = (key: string) => (own?.get(key) ?? store.commonProps.get(key))?.showValue;
  // For properties whose stored value and shown text are the same. A rejected change is told in a
  // toast, so callers needn't wait for the promise.
  const set = (propKey: string, value: string | number) =>
    store
      .setProps(propKey, { propKey, value, showValue: value, uniqueID })
      .catch((error) => Toast.show(error.message));
  // The choice is bound to this goods by its ID, so it doesn't touch the common properties.
  const choose = (key: string, title: string) =>
    chooseProperty({ navigation, key, title, onChoose: takeChoice(store, key, uniqueID) });

  // Nothing is removed until the question has been answered with yes.
  async function remove() {
    const message = `${t('Make sure to delete the item')}?`;
    if (await asyncConfirmAlert({ message, showCancelBtn: true })) store.removeGoods(uniqueID);
  }

  // The screens opened here get the store itself, so their changes appear on this card without any
  // result being handed back.
  const open = (screen: string, path1: string) => {
    track('UA_BATCH_ADD_GOODS', { path1 });
    navigation.navigate(screen, { store, uniqueID });
  };

  // The barcode screen knows nothing of the store. It gets plain lists and three callbacks: one to
  // check a code on entry, one to ask about conflicts, and one that brings the finished list back.
  function editBarcodes() {
    track('UA_BATCH_ADD_GOODS', { path1: '编辑条码（单款）' });
    const codes = store.barcodes.get(uniqueID);
    const barcodes = [...(codes ?? [])].map(([key, barcode]) => {
      // The key joins the two IDs with an underscore: '3_12' becomes colour 3 and size 12. The
      // callback below turns each row into a key again with skuKey, so both have to keep the same
      // form.
      const [colorId, sizeId] = key.split('_').map(Number);
      return { colorId, sizeId, barcode };
    });
    navigation.navigate('QrCodeScreen', {
      colors: store.spec1.get(uniqueID) ?? [],
      sizes: store.spec2.get(uniqueID) ?? [],
      isEdit: true,
      barcodes,
      onBarcodeEntered: (barcode: string) => conflicts.checkBarcode(barcode),
      // The goods' ID goes along here, because a conflict is asked for from the point of view of
      // this goods.
      conflictOf: (barcode: string) => conflicts.barcodeConflictOf(uniqueID, barcode),
      onQrCodeCallBack: (list: SkuBarcode[]) =>
        store.updateBarcodes(
          uniqueID,
          list.map((row) => [skuKey(row), row.barcode]),
        ),
    });
  }

  // Set while changed prices are still unseen; the price screen deletes the mark when it is opened
  // and when it is left.
  const isRepriced = Boolean(own?.get('priceHasUpdate')?.value);
  const codeConflict = conflicts.codeConflictOf(uniqueID);
  const setKeys = store.getGoodsPropsSetKeys(uniqueID).length;
  // Both lists need at least one entry, since a size key is made of a colour and a size. Without
  // them the barcode row is left out and the card gets round lower corners.
  const hasSpecs = Boolean(store.spec1.get(uniqueID)?.length && store.spec2.get(uniqueID)?.length);
  // A row without a value passes undefined, which lets its placeholder appear; this is why a
  // barcode count of 0 is turned into undefined. A barcode conflict takes the place of the count,
  // whereas a changed price is announced in front of the price line.
  return (
    <View style={[styles.card, !hasSpecs && styles.alone]}>
      <View style={styles.top}>
        <Pictures store={store} uniqueID={uniqueID} navigation={navigation} />
        <View style={styles.names}>
          <FormEditorCell
            title={t('name')}
            required
            itemStyle={styles.name}
            placeholder={t('pleaseInput')}
            value={shown('name')}
            onType={(text) => store.noteTyped('name', text, uniqueID)}
            onValueChange={(text) => set('name', text)}
          />
          <FormEditorCell
            title={t('styleCode')}
            itemStyle={styles.name}
            placeholder={t('automatic')}
            value={shown('code')}
            onValueChange={(text) => store.updateCode(uniqueID, text).catch(showError)}
          />
        </View>
        <Touchable
          style={styles.remove}
          hitSlop={10}
          accessibilityRole="button"
          accessibilityLabel={`${t('delete')} ${shown('name') ?? ''}`}
          onPress={remove}
        >
          <IconFont name="ic_delete" size={18} color={colors.qk_tertiaryInfoColor} />
        </Touchable>
      </View>
      {codeConflict ? <Text style={styles.conflict}>{codeConflict}</Text> : null}
      {prices.enableProvinceProxy ? (
        <FormEditorCell
          type="number"
          title={t('tagPrice')}
          placeholder={t('pleaseInput')}
          value={shown('tagPrice')}
          onValueChange={(text) => set('tagPrice', Number(text))}
        />
      ) : null}
      {prices.asksForBrand ? (
        <FormEditorCell
          title={t('brand')}
          placeholder={t('notSet')}
          value={shown('brandId')}
          onPress={() => choose('brandId', t('brand'))}
        />
      ) : null}
      {prices.calByClassEnable ? (
        <FormEditorCell
          title={t('class')}
          placeholder={t('notSet')}
          value={shown('classId')}
          onPress={() => choose('classId', t('class'))}
        />
      ) : null}
      {prices.availablePriceItems.length ? (
        <FormEditorCell
          title={t('editPrice')}
          placeholder={t('notSet')}
          value={[isRepriced && t('price_changed'), priceLine(store, uniqueID)]
            .filter(Boolean)
            .join(' ')}
          valueStyle={isRepriced ? styles.changed : undefined}
          onPress={() => open('EditPriceScreen', '编辑价格（单款）')}
        />
      ) : null}
      {uiConfig.showProps ? (
        <FormEditorCell
          title={t('Edit attributes')}
          placeholder={t('notSet')}
          value={setKeys ? t('num_items_already_set', { num: setKeys }) : undefined}
          onPress={() => open('EditPropsScreen', '编辑属性（单款）')}
        />
      ) : null}
      {uiConfig.showBarcode && hasSpecs ? (
        <FormEditorCell
          title={t('editBarcode')}
          placeholder={t('barcodeComesByItself')}
          value={
            conflicts.barcodeConflictsByGoods.has(uniqueID)
              ? t('duplicateBarcodePleaseModify')
              : store.barcodes.get(uniqueID)?.size || undefined
          }
          valueStyle={conflicts.barcodeConflictsByGoods.has(uniqueID) ? styles.changed : undefined}
          onPress={editBarcodes}
        />
      ) : null}
      <GoodsSpecAddHeader {...props} />
    </View>
  );
});

/** The prices that were entered, in the order of the price types. */
function priceLine(store: BatchAddGoodsStore, uniqueID: string) {
  // Empty prices and the number 0 are skipped, but the text '0' stays. Entered prices of 12 and 15
  // with nothing between them give two parts joined by a slash, without a gap for the missing
  // type.
  const entered = store.prices.availablePriceItems.flatMap(({ codeValue }) => {
    const price = store.valueOf(uniqueID, `stdprice${codeValue}`);
    return price ? [shortFigure(String(price))] : [];
  });
  // With no price entered the joined text is empty, and undefined takes its place so that the row
  // counts as not set.
  return entered.join(' / ') || undefined;
}

const Pictures = observer(function Pictures({ store, uniqueID, navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const pictures = store.pictures.get(uniqueID);
  // Goods without a picture list get no picture area at all. The check stands after the hook
  // above, which has to run on every render.
  if (!pictures) return null;
  const { photos } = pictures;

  function add() {
    track('UA_BATCH_ADD_GOODS', { path1: '添加图片' });
    // It takes the promise and not the finished list, so a failed picking is caught here as well
    // and shown to the user.
    const takeOver = async (picking: Promise<string[]>) => {
      try {
        const picked = await picking;
        // The goods may have been removed meanwhile.
        const current = store.pictures.get(uniqueID);
        // The list is read after the wait, so pictures that came in meanwhile are kept and the new
        // ones follow them. If the goods is gone, the optional call skips its arguments too, and
        // nothing is read from undefined.
        current?.selectedImagesChanged([...current.imageOrVideo, ...picked]);
      } catch (error) {
        showError(error);
      }
    };
    // The setting is a text, and only '1' turns full size on.
    const inFullSize = stores.commonStore.businessParams.enable_doc_origin_upload === '1';
    // The number of free places goes to the picker as its first argument; with 2 places left it is
    // called with 2.
    pickPictures(pictures?.freePlaces ?? 0, takeOver, inFullSize);
  }

  // A tap on the picture opens the details when there are photos and starts picking when there are
  // none. The button for adding disappears once the highest number is reached, and the badge
  // appears with the first photo.
  return (
    <View style={styles.picture}>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityLabel={t('goodsPicture')}
        onPress={() =>
          photos.length ? navigation.navigate('SelImageDetails', { store, uniqueID }) : add()
        }
      >
        <KZImageView
          style={styles.photo}
          source={photos[0]?.bigImageUrl ?? ''}
          userInteractionEnabled={false}
        />
      </TouchableOpacity>
      {photos.length ? <Text style={styles.badge}>{photos.length}</Text> : null}
      {photos.length < MOST_PICTURES ? (
        <Touchable hitSlop={9} style={styles.addPicture} accessibilityRole="button" onPress={add}>
          <FittingText style={styles.addText}>{t('Adding images')}</FittingText>
        </Touchable>
      ) : null}
    </View>
  );
});

/** Which colours and sizes the goods comes in, and one number for all of them. */
const GoodsSpecAddHeader = observer(function GoodsSpecAddHeader(props: Props) {
  const { store, uniqueID, navigation } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // These two carry the names that the shop gives to its two kinds of specs. The chosen entries of
  // a goods are in the maps of the same names in the batch store.
  const { spec1, spec2 } = stores.commonStore;
  // Sizes without an entry in the map are missing from this list, so they add nothing to the
  // total.
  const numbers = [...(store.inventoryMap.get(uniqueID)?.values() ?? [])];
  /** What each size had before a number was typed for all. */
  const former = useRef<[string, number][]>([]);

  // Both kinds take the same way and differ only in the screen and in the param that carries what
  // is already chosen.
  function chooseSpecs(kind: 'spec1' | 'spec2') {
    const chosen = store.chosenSpecs(kind, uniqueID);
    const isColor = kind === 'spec1';
    navigation.navigate(isColor ? 'ColorScreen' : 'SizeScreen', {
      mode: 'choice',
      ...(isColor ? { hasSelectColors: chosen } : { hasSelectSizes: chosen }),
      // The kind and the goods are fixed when the screen is opened, so the callback needs only the
      // new list.
      selectCallBack: (specs: ChosenSpec[]) => store.setSpec(kind, uniqueID, specs),
    });
  }

  // Runs work that may throw, when a number is typed or stepped, and mentions the error so that it
  // doesn't escape from the event handler.
  const change = (work: () => void) => {
    try {
      work();
    } catch (error) {
      mentionError(error);
    }
  };
  // An entry with an empty code name is listed by its name. No entries give undefined, so the
  // placeholder shows.
  const names = (specs: ChosenSpec[] = []) =>
    listed(specs.map(({ codeName, name }) => codeName || name)) || undefined;
  // The number row needs both a colour and a size, as there is nothing to count before. The total
  // starts from 0, so numbers of 3 and 4 show 7, and an empty list shows 0.
  return (
    <>
      <FormEditorCell
        title={spec1.name}
        required
        placeholder={t('pleaseSelect')}
        value={names(store.spec1.get(uniqueID))}
        onPress={() => chooseSpecs('spec1')}
      />
      <FormEditorCell
        title={spec2.name}
        required
        placeholder={t('pleaseSelect')}
        value={names(store.spec2.get(uniqueID))}
        onPress={() => chooseSpecs('spec2')}
      />
      {store.spec1.get(uniqueID)?.length && store.spec2.get(uniqueID)?.length ? (
        <View style={styles.all}>
          <Text style={styles.allText}>
            {t('stockOfAll', { num: numbers.length ? plus(0, ...numbers) : 0 })}
          </Text>
          <NumberField
            title={t('allSpecs')}
            placeholder={t('allSpecs')}
            negativeEnable={store.negativeStockable}
            style={styles.field}
            onFocus={() => {
              // The entries are copied into an array on focus, before typing overwrites each size,
              // and clearing the field puts them back. With 3 in one size and none in the other,
              // typing 6 makes both 6, and clearing returns to 3 and none. It is a ref because
              // nothing shown depends on it.
              former.current = [...(store.inventoryMap.get(uniqueID) ?? [])];
            }}
            onClear={() => store.replaceNums(uniqueID, former.current)}
            onType={(num) => change(() => store.batchUpdateInv(uniqueID, num))}
            onChange={(num) => store.batchUpdateInv(uniqueID, num)}
          />
          <Stepper
            title={t('allSpecs')}
            onValueChange={(step) => change(() => store.batchUpdateInvByStepper(uniqueID, step))}
          />
        </View>
      ) : null}
    </>
  );
});

/**
 * The frame and the photo share this measure, so the photo fills the frame exactly.
 */
const PICTURE = 90;

/**
 * The card rounds only its upper corners, and the style named alone adds the lower ones when
 * colours or sizes are missing. Badge and add button are placed absolutely, so they lie over the
 * photo and take no room from it.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginHorizontal: 12,
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    alone: { borderBottomLeftRadius: 14, borderBottomRightRadius: 14 },
    top: { flexDirection: 'row', alignItems: 'center', paddingLeft: 12, paddingTop: 8 },
    names: { flex: 1 },
    // Between the picture and the bin there is little room.
    name: { paddingLeft: 14, paddingRight: 12 },
    remove: { padding: 12 },
    picture: { width: PICTURE, height: PICTURE, borderRadius: 8, overflow: 'hidden' },
    photo: { width: PICTURE, height: PICTURE },
    badge: {
      ...text.caption,
      position: 'absolute',
      left: 4,
      top: 4,
      minWidth: 18,
      paddingHorizontal: 4,
      borderRadius: 9,
      textAlign: 'center',
      color: '#FFFFFF',
      backgroundColor: '#00000080',
    },
    addPicture: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      height: 26,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: '#00000066',
    },
    addText: { ...text.caption, paddingHorizontal: 4, color: '#FFFFFF' },
    conflict: { ...text.note, paddingHorizontal: 16, color: colors.qk_primaryColor },
    changed: { color: colors.qk_primaryColor },
    all: {
      minHeight: 46,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
    },
    allText: { ...text.note, flex: 1 },
    field: { width: 72 },
  });
}
