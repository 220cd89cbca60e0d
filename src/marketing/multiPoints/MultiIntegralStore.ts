/*
 * Feeds the activity list and holds the form that adds or edits one activity. The form begins with
 * resetIntegralDetails, takes changes as partial updates, is checked by findFault and sent by save
 * through a SharedRecord; save then moves the list to the state where the activity belongs.
 * Whether something was changed is told by comparing two text snapshots of the form. Objects and
 * arrays are observed by reference, so they must be replaced, not altered in place.
 */
import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  runInAction,
} from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { type TextKey, t } from '../../core/texts/i18n';
import { periodFault } from './activityRules';
import { ActivityState, type MultiPointsActivity, multiPointsApi } from './multiPointsApi';

/** An activity while it is edited, its multiple as it is typed. */
export interface IntegralDetails {
  /**
   * Left out for a new activity.
   */
  id?: number;
  /** Of what was opened: nobody's later change is replaced unseen. */
  ver?: number;
  actName?: string;
  ruleValue?: string;
  startDate?: string;
  endDate?: string;
}

/**
 * Takes over only what the form edits plus id and ver, and turns the multiple into text: 2 becomes
 * '2'.
 */
export function detailsOf(activity: MultiPointsActivity): IntegralDetails {
  const { id, ver, actName, ruleValue, startDate, endDate } = activity;
  return { id, ver, actName, ruleValue: String(ruleValue), startDate, endDate };
}

export type FieldKey = 'actName' | 'ruleValue' | 'startDate' | 'endDate';

/**
 * Both the check for empty fields and the snapshot go by this list.
 */
const REQUIRED: FieldKey[] = ['actName', 'ruleValue', 'startDate', 'endDate'];

export interface FormRow {
  key: FieldKey;
  title: string;
  placeholder: string;
}

/** The shop's multiple-points activities, and the one of them that is being edited. */
export class MultiIntegralStore extends SearchedListStore<MultiPointsActivity> {
  listType: number = ActivityState.inProgress;
  integralDetails: IntegralDetails = {};
  wrongFields: FieldKey[] = [];
  conflictList: MultiPointsActivity[] = [];
  /**
   * Must stand after integralDetails, because fields are initialized in order and the snapshot
   * reads it.
   */
  private opened = this.snapshot;
  private readonly record = new SharedRecord<IntegralDetails, unknown>({
    send: (form, hashKey) => multiPointsApi.save({ jsonParam: { ...form, hashKey } }),
    readAnew: async () => {
      // The id is read at the time of the call, so it is that of the activity in the form then.
      const { id } = this.integralDetails;
      return detailsOf((await multiPointsApi.get({ jsonParam: { id } })).data);
    },
    textOf: fieldTexts({
      actName: 'activityName',
      ruleValue: 'scoreMultiple',
      startDate: 'startDate',
      endDate: 'endDate',
    }),
  });
  private readonly overlaps = new NewestRequest();

  constructor() {
    super();
    makeObservable<MultiIntegralStore, 'opened' | 'snapshot'>(this, {
      listType: observable,
      integralDetails: observableRef,
      wrongFields: observableRef,
      conflictList: observableRef,
      opened: observable,
      snapshot: computed,
      hasChanges: computed,
      setListType: action,
      resetIntegralDetails: action,
      updateMultiPointsDetails: action,
      addWrongKey: action,
      removeWrong: action,
    });
  }

  /**
   * A missing field counts as an empty one: only the name 'A' gives ["A","","",""]. The id and ver
   * aren't part of it.
   */
  private get snapshot() {
    return JSON.stringify(REQUIRED.map((key) => this.integralDetails[key] ?? ''));
  }

  /**
   * Typing something and taking it back leaves no change.
   */
  get hasChanges() {
    return this.snapshot !== this.opened;
  }

  get content(): FormRow[][] {
    return [
      [
        { key: 'actName', title: t('activityName'), placeholder: t('inputScoreMultipleName') },
        { key: 'ruleValue', title: t('scoreMultiple'), placeholder: t('inputThanZero') },
      ],
      [
        { key: 'startDate', title: t('startDate'), placeholder: t('pleaseSelect') },
        { key: 'endDate', title: t('endDate'), placeholder: t('pleaseSelect') },
      ],
    ];
  }

  /** What another state listed is gone at once, also where the next rows don't come. */
  setListType(state: number) {
    // Choosing the same state again keeps the rows.
    if (state !== this.listType) this.rowsByKey.clear();
    this.listType = state;
  }

  override formData(): ListParams {
    // A search of mere spaces is left out, so just the flag is sent.
    const searchToken = this.searchToken.trim();
    return { jsonParam: { flag: this.listType, ...(searchToken && { searchToken }) } };
  }

  executeRequest(params: ListParams) {
    return multiPointsApi.page(params);
  }

  /** Begins with a new activity, or with what is known of one. */
  resetIntegralDetails(known: IntegralDetails = {}) {
    // Has to be set before the snapshot is taken below, or the form would begin with changes.
    this.integralDetails = known;
    this.wrongFields = [];
    this.conflictList = [];
    // What a copy brings along is nothing that the user typed.
    this.opened = this.snapshot;
    // Only an activity with an id has a state on the server to compare with.
    this.record.opened(known.id ? known : undefined);
  }

  updateMultiPointsDetails(partial: IntegralDetails) {
    this.integralDetails = { ...this.integralDetails, ...partial };
  }

  addWrongKey(key: FieldKey) {
    if (!this.wrongFields.includes(key)) this.wrongFields = [...this.wrongFields, key];
  }

  removeWrong(key: FieldKey) {
    this.wrongFields = this.wrongFields.filter((other) => other !== key);
  }

  /** What keeps the activity from being saved. Fields that lack something are marked. */
  findFault(): TextKey | undefined {
    // Marks are added here but not taken away: a field filled in later still blocks until
    // removeWrong is called for it. The period is checked only once no field is marked.
    const { startDate = '', endDate = '' } = this.integralDetails;
    for (const key of REQUIRED) if (!this.integralDetails[key]) this.addWrongKey(key);
    return this.wrongFields.length ? 'checkMustWrite' : periodFault(startDate, endDate);
  }

  /** The list then stands where the saved activity is. */
  async save() {
    const { integralDetails } = this;
    const { startDate = '' } = integralDetails;
    // If this throws, the lines below don't run: the form still has its changes and the list stays
    // where it is.
    await this.record.save(integralDetails);
    // Both are texts with the year first, so comparing them as text compares the times. A start
    // today at 00:00:00 is not later than now and leads to the activities in progress.
    const isComing = startDate > DateUtl.currentTime();
    runInAction(() => {
      this.opened = this.snapshot;
      this.setListType(isComing ? ActivityState.notStarted : ActivityState.inProgress);
    });
  }

  stop(id: number) {
    return multiPointsApi.stop({ jsonParam: { id } });
  }

  async findOverlaps() {
    // The id goes along so that an activity being edited isn't reported as overlapping itself.
    const { id, startDate, endDate } = this.integralDetails;
    runInAction(() => {
      // Emptied first, so that conflicts of the former period don't remain if the request fails.
      this.conflictList = [];
    });
    const request = multiPointsApi.findOverlap({ jsonParam: { id, startDate, endDate } });
    await this.overlaps.apply(request, ({ data }) => {
      this.conflictList = data.rows ?? [];
    });
  }

  /** While an activity is edited, says at once that another one has taken its days. */
  watchPeriod() {
    // The dates are joined to one text, so the reaction runs when a date changes but not when the
    // name or multiple does. It doesn't run for the dates that are there at the start.
    const stop = reaction(
      () => [this.integralDetails.startDate, this.integralDetails.endDate].join(),
      async () => {
        const { startDate, endDate } = this.integralDetails;
        if (!startDate || !endDate) return;
        try {
          await this.findOverlaps();
          if (this.conflictList.length) AppAlert.alert(t('hint'), t('changeScoreMultipleTime'));
        } catch (error) {
          showError(error);
        }
      },
    );
    // The caller has to call this when editing ends; it also drops a check that is still under
    // way.
    return () => {
      stop();
      this.overlaps.drop();
    };
  }
}
