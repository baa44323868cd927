/*
 * Turns raw order and player values into the Thai text and markup that the membership and order
 * views print. Money comes in as satang and times as epoch milliseconds, shown in Bangkok time
 * whatever the device's zone. One status table supplies both an order's label and whether it has
 * ended.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { own } from '../../shared/kit/own.ts';

/** Formats amounts and times for the shop, which is in Thai only. */

const THAI = 'th-TH';
const DATE = new Intl.DateTimeFormat(THAI, { dateStyle: 'medium', timeStyle: 'short', timeZone: 'Asia/Bangkok' });

/** Converts satang to baht. */
export const baht = (satang: number): string => (satang / 100).toLocaleString(THAI, { maximumFractionDigits: 2 });
export const count = (value: number): string => value.toLocaleString(THAI);
export const date = (ms: number): string => DATE.format(ms);
/**
 * The calendar extension is needed because th-TH defaults to Buddhist years, which would print
 * 2024 as 2567.
 */
const MONTH = new Intl.DateTimeFormat(`${THAI}-u-ca-gregory`, {
  month: 'long',
  year: 'numeric',
  timeZone: 'Asia/Bangkok',
});
export const month = (ms: number): string => MONTH.format(ms);
/** The beginning of an order's number, which is enough to identify it. */
export const shortNumber = (id: string): string => id.slice(0, 8);

export const GEM = markup`<svg class="gem" viewBox="0 0 16 14" width="16" height="14" aria-hidden="true">
  <path fill="#6fd6ee" d="M4 0h8l4 5-8 9-8-9z" /><path fill="#d3f6ff" d="m4 0 1 5H0zM5 5l3-5 3 5z" />
  <path fill="#2f93b8" d="m8 14 3-9h5z" /></svg>`;

/**
 * 12345 satang prints as 123.45 before the unit.
 */
export const price = (satang: number): Markup => markup`${baht(satang)} <small>บาท</small>`;

/**
 * A second element of true marks an end state. An unlisted status has no label and isn't final, so
 * callers supply fallback text.
 */
const STATUSES: Readonly<Record<string, readonly [label: string, final?: true]>> = {
  creating: ['กำลังสร้างรายการ'],
  unknown: ['กำลังตรวจสอบ'],
  pending: ['รอชำระเงิน'],
  submitted: ['ส่งสลิปแล้ว · รอตรวจ'],
  review: ['รอตรวจสอบโดยทีมงาน'],
  paid: ['ชำระสำเร็จ', true],
  reversed: ['ยกเลิกการเพิ่มสิทธิ์', true],
  expired: ['หมดอายุ', true],
  failed: ['ไม่สำเร็จ', true],
  rejected: ['ยกเลิกโดยผู้ดูแล', true],
  cancelled: ['ยกเลิกรายการ', true],
};

export const statusLabel = (status: string): string | undefined => own(STATUSES, status)?.[0];
export const isFinal = (status: string): boolean => own(STATUSES, status)?.[1] === true;
