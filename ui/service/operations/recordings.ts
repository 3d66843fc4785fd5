/*
 * Declares the operations that start, list, read, download, stop and delete recordings. Starting
 * one takes a `RecordingRequest`; the later steps address the recording by the id in their path.
 */
import { del, get, post, put } from '../operation.ts';

export interface RecordingRequest {
  guild_id: string;
  /** For a team-up room, the room's id. */
  channel_id: string;
  /** The numeric RTC room id. */
  room_id: number;
  channel_name: string;
}

export const getApiRecordings = get()('/api/recordings');
/**
 * The id may be a number, a string or missing, so check it before building a path from it.
 */
export const postApiRecordings = post<{ id?: number | string }, RecordingRequest>()('/api/recordings');
export const getApiRecordingsById = get()('/api/recordings/{id}');
export const deleteApiRecordingsById = del()('/api/recordings/{id}');
export const getApiRecordingsByIdDownload = get()('/api/recordings/{id}/download');
export const putApiRecordingsByIdStop = put()('/api/recordings/{id}/stop');
