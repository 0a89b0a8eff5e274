/*
 * Gives measurements their common shape and turns them into JSON for sending.
 */
import type { JsonObject } from '@/domain/parse';
import { localTimestamp } from './local_timestamp';

type PerformanceMetricType =
  'appLaunch' | 'pageLoad' | 'firstFrame' | 'fps' | 'memory' | 'networkRequest' | 'videoFirstFrame' | 'custom';

export interface PerformanceMetric {
  type: PerformanceMetricType;
  name: string;
  value: number;
  unit?: string;
  /** Milliseconds since the epoch. */
  time: number;
  extra?: JsonObject;
}

/**
 * `JSON.stringify` leaves out undefined fields, so a missing unit or extra becomes null and both
 * keys stay in the output.
 */
export const metricToJson = ({ type, name, value, unit, time, extra }: PerformanceMetric): JsonObject => ({
  type,
  name,
  value,
  unit: unit ?? null,
  timestamp: localTimestamp(time),
  extra: extra ?? null,
});
