import { del, get, post, put } from '../operation.ts';

export interface RecordingRequest {
  guild_id: string;
  /** The room's id for a room. */
  channel_id: string;
  /** The number of the real-time room. */
  room_id: number;
  channel_name: string;
}

export const getApiRecordings = get()('/api/recordings');
export const postApiRecordings = post<{ id?: number | string }, RecordingRequest>()('/api/recordings');
export const getApiRecordingsById = get()('/api/recordings/{id}');
export const deleteApiRecordingsById = del()('/api/recordings/{id}');
export const getApiRecordingsByIdDownload = get()('/api/recordings/{id}/download');
export const putApiRecordingsByIdStop = put()('/api/recordings/{id}/stop');
