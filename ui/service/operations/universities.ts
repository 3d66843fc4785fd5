import { get, post } from '../operation.ts';

/** A student's application for a community for their school. */
export interface UniversityApplication {
  school_name: string;
  province: string;
  city: string;
  contact: string;
  /** 0 junior college, 1 undergraduate, 2 postgraduate. */
  student_type: number;
  reason: string;
}

export const getApiUniversities = get()('/api/universities');
export const postApiUniversitiesApplications = post<unknown, UniversityApplication>()('/api/universities/applications');
export const postApiUniversitiesByIdJoin = post()('/api/universities/{id}/join');
