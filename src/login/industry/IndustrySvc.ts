/*
 * Wraps the three server operations on industries: list, first choice and change.
 */
import { operation } from '../../net/operation';
import type { IndustryItem } from './IndustrySelectionStore';

const INDUSTRIES = 2011;

const fetchTree = operation<{ options?: IndustryItem[] }>('vx-config-sysDictTree');
const choose = operation('vx-config-ugr-unit-transUpdateIndustry');
/**
 * The phone and the code travel beside jsonParam; only the new industry goes inside it.
 */
const change = operation('vx-qtr2-unit-resetUnitForRofa');

/** The industry that a unit works in. */
export const IndustrySvc = {
  async list(): Promise<IndustryItem[]> {
    const { data } = await fetchTree({ jsonParam: { hierId: INDUSTRIES } });
    // An answer without data or options counts as an empty list, so callers need no null check.
    return data?.options ?? [];
  },

  choose: (industryId: number) => choose({ jsonParam: { industryId } }),

  /** Clears the unit for another industry. */
  change: (newIndustryId: number, phone: string, verifyCode: string) =>
    change({ phone, verifyCode, jsonParam: { newIndustryId } }),
};
